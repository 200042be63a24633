using Core.Analytics.Offers;
using Core.Economy;
using Core.Shop.Data;
using DorvoBrumo.Backend;
using DorvoBrumo.IAP;
using DorvoBrumo.Retention;
using Engine.Loop;
using ZarederIdeve.Contracts.Entities.IAP;

namespace Core.Shop;

/// <summary>Registers the catalogue with the purchase service, and grants its products.</summary>
public static partial class ShopProductRegistrar
{
    const int ProgressMarkerMaxHours = 71, ChoiceMarkerMaxHours = 167;

    /// <summary>The server's names for resources.</summary>
    static readonly Dictionary<string, GameResourceType> s_backendRewardIds = new(StringComparer.OrdinalIgnoreCase)
    {
        ["coin"] = GameResourceType.Coin,
        ["big_cannon"] = GameResourceType.BigBall,
        ["infinite_balls"] = GameResourceType.InfiniteMoves,
        ["plb_01"] = GameResourceType.Barrage,
        ["plb_02"] = GameResourceType.Plb02,
        ["magic_wand"] = GameResourceType.FairyDust,
        ["rocket"] = GameResourceType.Piercing,
        ["plb_01_unlimited"] = GameResourceType.BarrageUnlimited,
        ["life_unlimited"] = GameResourceType.InfiniteLives,
    };

    static readonly Dictionary<ShopOfferKind, Seller> s_sellers = [];

    static ShopProductRegistrar() => FreshStart.Add(s_sellers.Clear);

    /// <summary>The whole catalogue.</summary>
    public static List<ShopManifestEntry> Rows =>
        ShopManifestAsset.LoadDefault() is var catalogue && catalogue != null ? catalogue.Entries : [];

    /// <summary>Call before the services are created.</summary>
    public static void Hook()
    {
        IAPService.ConfigureProducts -= Configure;
        IAPService.ConfigureProducts += Configure;
    }

    /// <summary>
    /// Called by an offer's service when it is created, to receive the purchases of the rows that carry its flag.
    /// </summary>
    /// <param name="onGranted">Runs before the row's rewards are paid, in the same step of the save.</param>
    /// <param name="package">
    /// What the product holds just now, by its id, for the purchase's record. For the welcome and the 1+1 offer it is also paid,
    /// in place of the row's rewards.
    /// </param>
    public static void Join(
        ShopOfferKind offer, Action<PurchaseDelivery> onGranted, Func<string, IEnumerable<ShopReward>?>? package = null) =>
        s_sellers[offer] = new Seller(onGranted, package);

    public static ShopManifestEntry? FindRow(string? productId) => Rows.Find(row => row.ProductId == productId);

    /// <summary>The rows that an offer sells, in their order.</summary>
    public static List<ShopManifestEntry> RowsOf(ShopOfferKind offer) => Rows.FindAll(row => row.IsSoldBy(offer));

    /// <summary>The storefront sells variants of a row under its id, an underscore and a suffix.</summary>
    public static ShopManifestEntry? FindFamily(string? productId) =>
        productId?.LastIndexOf('_') is >= 1 and var cut ? FindRow(productId[..cut]) : null;

    public static bool TryGetResourceType(string? rewardId, out GameResourceType type)
    {
        type = rewardId == "no_ads" ? GameResourceType.NoAds : GameResourceType.TimedNoAds;
        return rewardId is "no_ads" or "no_ads_timed" || s_backendRewardIds.TryGetValue(rewardId ?? "", out type);
    }

    static void Configure(IAPService iap)
    {
        (iap.DynamicRewardGranter, iap.RemoveAdsGranter) = (GrantDynamic, GrantRemoveAdsEntitlement);
        OfferPurchaseTracker.Install(iap);
        iap.FreshPurchased += OnFreshPurchased;
        if (ShopManifestAsset.LoadDefault() == null)
        {
            Log.Warning("[Shop] No ShopManifest found at Resources/ShopManifest; no shop products registered.");
            return;
        }

        var levelEndIds = Egos.RegisterProducts(iap);
        foreach (var row in Rows.Where(row => !levelEndIds.Contains(row.ProductId)))
        {
            iap.RegisterProduct(
                row.ProductId, row.Consumable, delivery => Grant(row, delivery),
                row.LocalizationKey, row.PriceUSD, ToRecord(RewardsOf(row)));
            iap.SetRecordRewardsProvider(row.ProductId, () => RecordedPackage(row));
        }
    }

    static List<IAPReward> ToRecord(List<Reward> rewards) =>
        rewards.ConvertAll(
            static reward => new IAPReward(ShopRewardIds.FromResourceTypeName(reward.Type.ToString()), reward.Amount));

    static List<IAPReward>? RecordedPackage(ShopManifestEntry row) =>
        row.Sellers.Select(offer => PackageOf(offer, row))
            .FirstOrDefault(static package => package is { Count: > 0 }) is { } rewards
            ? ToRecord(rewards)
            : null;

    static List<Reward>? PackageOf(ShopOfferKind offer, ShopManifestEntry row) =>
        s_sellers.GetValueOrDefault(offer)?.Package?.Invoke(row.ProductId) is { } package ? Reward.ToRewards(package) : null;

    static void OnFreshPurchased(string productId)
    {
        var row = FindRow(productId) ?? new ShopManifestEntry();
        int hours = RetentionAnalyticsService.Instance.InstallHours;
        Mark(productId == IAPService.RemoveAdsProductId, RetentionAnalyticsService.MarkerNoAdsOffer);
        Mark(row.IsSpecialOffer, RetentionAnalyticsService.MarkerSpecialOffer);
        Mark(row.LevelEndOffer, RetentionAnalyticsService.MarkerLevelEndOffer);
        Mark(row is { RemovesAds: true, RemoveAdsMinutes: 0 }, RetentionAnalyticsService.MarkerNoAdsOffer);
        Mark(row.IsProgressOffer && hours <= ProgressMarkerMaxHours, RetentionAnalyticsService.MarkerProgressOffer3d);
        Mark(row.IsDorvoChoiceOffer && hours <= ChoiceMarkerMaxHours, RetentionAnalyticsService.MarkerDorvoChoice7d);

        static void Mark(bool applies, string marker)
        {
            if (applies) RetentionAnalyticsService.SendMarkerOnce(marker);
        }
    }

    sealed record Seller(Action<PurchaseDelivery> OnGranted, Func<string, IEnumerable<ShopReward>?>? Package);
}
