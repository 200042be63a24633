using Core.Economy;
using DorvoBrumo.Backend;
using ZarederIdeve.Contracts.Communication.HubDtos;
using ZarederIdeve.Contracts.Entities.IAP;

namespace DorvoBrumo.IAP;

/// <summary>What can be bought, at which price, and who grants it.</summary>
public sealed partial class IAPService
{
    readonly Dictionary<string, ProductType> m_catalog = [];
    readonly Dictionary<string, Action<PurchaseDelivery>> m_rewardHandlers = [];
    readonly Dictionary<string, IAPRecordMetadata> m_recordMetadata = [];
    readonly Dictionary<string, Func<List<IAPReward>?>> m_recordRewardProviders = [];

    /// <summary>Products added during a pending connection attempt, which doesn't include them.</summary>
    readonly HashSet<string> m_deferredProducts = [];

    readonly HashSet<string> m_fetchingProducts = [];

    /// <summary>Grants the rewards that a delivery itself lists: those of the storefront, and replays.</summary>
    public Func<PurchaseDelivery, bool>? DynamicRewardGranter { get; set; }

    public bool IsProductAvailable(string? productId) => Find(productId) is { IsAvailable: true };

    public bool IsOwned(string? productId) => Find(productId) is { HasReceipt: true };

    /// <summary>In the player's currency; empty while the store doesn't know the product.</summary>
    public string GetPriceString(string? productId) => Find(productId)?.Metadata?.PriceString ?? "";

    /// <summary>In the player's currency; 0 while the store doesn't know the product.</summary>
    public decimal GetPrice(string? productId) => Find(productId)?.Metadata?.Price ?? 0;

    /// <summary>A product that is registered after the start reaches the store with <see cref="EnsureProducts"/>.</summary>
    /// <param name="onOwned">Grants the product when the store delivers it.</param>
    public void RegisterProduct(
        string productId, bool consumable, Action<PurchaseDelivery>? onOwned,
        string? productTitle, float priceUSD, List<IAPReward>? rewards)
    {
        m_catalog[productId] = consumable ? ProductType.Consumable : ProductType.NonConsumable;
        m_recordMetadata[productId] = new IAPRecordMetadata(productTitle, priceUSD, [.. rewards ?? []]);
        if (onOwned == null) return;
        if (m_rewardHandlers.ContainsKey(productId))
        {
            Log.Warning($"[IAP] Reward handler for '{productId}' is being REPLACED by a later registration — "
                + "check for a product registered in two places (e.g. code family + shop manifest).");
        }

        m_rewardHandlers[productId] = onOwned;
    }

    /// <summary>For a product whose contents are decided when it is bought.</summary>
    public void SetRecordRewardsProvider(string? productId, Func<List<IAPReward>?>? provider)
    {
        if (string.IsNullOrEmpty(productId)) return;
        if (provider == null) m_recordRewardProviders.Remove(productId);
        else m_recordRewardProviders[productId] = provider;
    }

    /// <summary>Makes sure that the store knows the products. Those that weren't registered count as consumables.</summary>
    public void EnsureProducts(IEnumerable<string>? productIds)
    {
        HashSet<string> missing = [];
        foreach (string id in productIds ?? [])
        {
            if (string.IsNullOrEmpty(id)) continue;
            m_catalog.TryAdd(id, ProductType.Consumable);
            if (m_initializing) m_deferredProducts.Add(id);
            else if (IsInitialized && Find(id) == null && !m_fetchingProducts.Contains(id)) missing.Add(id);
        }

        if (missing.Count > 0) FetchFromStore(missing);
    }

    static List<IAPReward> ToIapRewards(IEnumerable<ShopRewardDto?>? rewards) =>
        [.. (rewards ?? []).Where(reward => !string.IsNullOrEmpty(reward?.Id))
            .Select(reward => new IAPReward(reward!.Id, reward.Amount))];

    static string DescribeRewards(IEnumerable<IAPReward>? rewards) =>
        string.Join(", ", (rewards ?? []).Select(reward => $"{reward.Type}×{reward.Amount}"));

    StoreProduct? Find(string? productId) => productId != null ? m_controller?.Find(productId) : null;

    ProductDefinition Define(string id)
    {
        var type = m_catalog.GetValueOrDefault(id);
        if (RemoveAdsSkuFamily.Contains(id)) return new(id, type, RemoveAdsTitleKey, RemoveAdsPriceUsd);
        if (m_recordMetadata.TryGetValue(id, out var metadata)) return new(id, type, metadata.ProductTitle, metadata.PriceUSD);
        var step = Shop?.Offers.SelectMany(offer => offer.Steps ?? []).FirstOrDefault(step => step?.Sku == id);
        return new(id, type, null, (step?.PriceUsdCents ?? 0) / 100f);
    }

    void FetchFromStore(HashSet<string> ids)
    {
        m_fetchingProducts.UnionWith(ids);
        Log.Message($"[IAP] Fetching {ids.Count} product(s) the shop introduced after store init.");
        try { m_controller!.FetchAdditionalProducts([.. ids.Select(Define)], OnAccepted, OnRefused); }
        catch (Exception exception) { OnRefused(exception.GetType().Name, exception.Message); }

        void OnAccepted()
        {
            m_fetchingProducts.ExceptWith(ids);
            Log.Message($"[IAP] Store accepted {ids.Count} additional product(s).");
            Listeners.Notify(ProductsChanged);
        }

        void OnRefused(string reason, string message)
        {
            m_fetchingProducts.ExceptWith(ids);
            Log.Warning($"[IAP] Fetching additional products failed: {reason} {message}");
        }
    }

    /// <summary>What reports and the server's record name as bought.</summary>
    List<IAPReward> RewardsFor(string productId, BackendShop.Pending? link)
    {
        if (link != null) return ToIapRewards(link.Rewards);
        try
        {
            if (m_recordRewardProviders.GetValueOrDefault(productId)?.Invoke() is { } provided) return [.. provided];
        }
        catch (Exception exception)
        {
            Log.Exception(new InvalidOperationException(
                $"[IAP] Record rewards provider for '{productId}' threw; using the manifest's.", exception));
        }

        var registered = m_recordMetadata.GetValueOrDefault(productId)?.Rewards ?? [];
        return registered.ConvertAll(reward => new IAPReward(ShopRewardIds.FromResourceTypeName(reward.Type), reward.Amount));
    }
}
