/*
 * Holds what is known about each product id in four dictionaries: type, record metadata, reward
 * handler and goods provider. They fill independently, so an id can be present in one and missing
 * from another. Register writes the first two and, if given, the handler; AddUnregistered adds a
 * bare type. The lookups combine these with the server's storefront, and a pending link outranks
 * registered data for price and goods.
 */
using DorvoBrumo.Backend;
using ZarederIdeve.Contracts.Communication.HubDtos;
using ZarederIdeve.Contracts.Entities.IAP;

namespace DorvoBrumo.IAP;

/// <summary>What can be bought, what it holds, and who grants it.</summary>
sealed class ProductCatalog
{
    readonly Dictionary<string, ProductType> m_types = [];
    readonly Dictionary<string, Action<PurchaseDelivery>> m_rewardHandlers = [];
    readonly Dictionary<string, IAPRecordMetadata> m_recordMetadata = [];
    readonly Dictionary<string, Func<PurchaseGoods?>> m_goodsProviders = [];

    public ProductDefinition[] Definitions => [.. m_types.Keys.Select(Define)];

    /// <summary>
    /// Null entries and those without an id are dropped, but an amount of 0 passes. A null list
    /// gives an empty one.
    /// </summary>
    public static List<IAPReward> ToIapRewards(IEnumerable<ShopRewardDto?>? rewards) =>
        [.. (rewards ?? []).Where(reward => !string.IsNullOrEmpty(reward?.Id))
            .Select(reward => new IAPReward(reward!.Id, reward.Amount))];

    public static string DescribeRewards(IEnumerable<IAPReward>? rewards) =>
        string.Join(", ", (rewards ?? []).Select(reward => $"{reward.Type}×{reward.Amount}"));

    /// <inheritdoc cref="IAPService.RegisterProduct"/>
    public void Register(
        string productId, bool consumable, Action<PurchaseDelivery>? onOwned,
        string? productTitle, float priceUSD, List<IAPReward>? rewards)
    {
        // Runs even without a handler, so a later registration with a null one replaces type,
        // title, price and rewards but keeps the earlier handler. The rewards are copied, so the
        // caller may change its list afterwards.
        m_types[productId] = consumable ? ProductType.Consumable : ProductType.NonConsumable;
        m_recordMetadata[productId] = new IAPRecordMetadata(productTitle, priceUSD, [.. rewards ?? []]);
        if (onOwned == null) return;
        if (m_rewardHandlers.ContainsKey(productId))
        {
            Log.Warning($"[IAP] Reward handler for '{productId}' is being REPLACED by a later registration — "
                + "check for a product registered in two places (e.g. code family + shop manifest).");
        }

        m_rewardHandlers[productId] = onOwned;
    }

    /// <summary>A product that wasn't registered counts as a consumable.</summary>
    public void AddUnregistered(string productId) => m_types.TryAdd(productId, ProductType.Consumable);

    /// <inheritdoc cref="IAPService.SetGoodsProvider"/>
    public void SetGoodsProvider(string? productId, Func<PurchaseGoods?>? provider)
    {
        if (string.IsNullOrEmpty(productId)) return;
        if (provider == null) m_goodsProviders.Remove(productId);
        else m_goodsProviders[productId] = provider;
    }

    /// <summary>
    /// False also for an id that has no type yet.
    /// </summary>
    public bool IsConsumable(string productId) =>
        m_types.TryGetValue(productId, out var type) && type == ProductType.Consumable;

    public IAPRecordMetadata? MetadataOf(string productId) => m_recordMetadata.GetValueOrDefault(productId);

    public bool HasRewardHandler(string? productId) => m_rewardHandlers.ContainsKey(productId ?? "");

    /// <summary>
    /// Throws if no handler is registered, so ask HasRewardHandler first.
    /// </summary>
    public void RunRewardHandler(PurchaseDelivery delivery) => m_rewardHandlers[delivery.ProductId!](delivery);

    public ProductDefinition Define(string id)
    {
        var type = m_types.GetValueOrDefault(id);
        if (RemoveAdsProduct.SkuFamily.Contains(id)) return new(id, type, RemoveAdsProduct.TitleKey, RemoveAdsProduct.PriceUsd);
        if (m_recordMetadata.TryGetValue(id, out var metadata)) return new(id, type, metadata.ProductTitle, metadata.PriceUSD);
        // Last resort for an id without metadata: the first storefront step with this SKU sets the
        // price, so 499 cents become 4.99. Without a match the price is 0.
        var step = BackendService.Instance.Shop?.Offers
            .SelectMany(offer => offer.Steps ?? []).FirstOrDefault(step => step?.Sku == id);
        return new(id, type, null, (step?.PriceUsdCents ?? 0) / 100f);
    }

    public float PriceOf(string productId, BackendShop.Pending? link) =>
        link != null ? link.PriceUsdCents / 100f : MetadataOf(productId)?.PriceUSD ?? 0;

    /// <summary>What the product holds just now; null if that isn't known.</summary>
    public PurchaseGoods? GoodsOf(string productId, BackendShop.Pending? link)
    {
        // The link decides alone: if it has no rewards, the result is an empty list, not null.
        if (link != null) return new PurchaseGoods { Shown = ToIapRewards(link.Rewards) };
        try
        {
            // A provider that returns null falls through to the registered rewards, as does one
            // that throws.
            if (m_goodsProviders.GetValueOrDefault(productId)?.Invoke() is { } provided) return provided;
        }
        catch (Exception exception)
        {
            Log.Exception(new InvalidOperationException(
                $"[IAP] The goods provider for '{productId}' threw; using the manifest's.", exception));
        }

        // An empty reward list counts as unknown, too.
        if (MetadataOf(productId)?.Rewards is not { Count: > 0 } registered) return null;
        return new PurchaseGoods
        {
            Shown = registered.ConvertAll(
                static reward => new IAPReward(ShopRewardIds.FromResourceTypeName(reward.Type), reward.Amount)),
        };
    }
}
