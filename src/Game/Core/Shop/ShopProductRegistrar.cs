using Core.Analytics.Offers;
using Core.Economy;
using Core.Gameplay;
using Core.Shop.Data;
using DorvoBrumo.Backend;
using DorvoBrumo.IAP;
using DorvoBrumo.Retention;
using Engine.Loop;
using ZarederIdeve.Contracts.Communication.HubDtos;
using ZarederIdeve.Contracts.Entities.IAP;

namespace Core.Shop;

/// <summary>Registers the catalogue with the purchase service, and grants its products.</summary>
public static class ShopProductRegistrar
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

    /// <summary>
    /// Also for offers that pay a package themselves. It carries the delivery's grant id, which pays only once.
    /// </summary>
    public static EconomyTransaction TransactionFor(string? productId, PurchaseDelivery? delivery)
    {
        var transaction = delivery is { IsSimulated: true }
            ? EconomyTransaction.For("admin_panel", PaymentMethod.Admin)
            : EconomyTransaction.For("shop", PaymentMethod.Iap);
        return transaction
            .WithSourceId(productId)
            .WithPurchase(delivery?.PurchaseGuid, productId)
            .WithOffer(delivery?.OfferType, delivery?.OfferInstanceId)
            .WithGrant(delivery?.GrantId)
            .AsRestore(delivery is { IsRestore: true });
    }

    /// <summary>The row's own rewards, with its removal of ads among them.</summary>
    public static List<Reward> RewardsOf(ShopManifestEntry entry)
    {
        var rewards = Reward.ToRewards(entry.Rewards);
        if (!entry.RemovesAds || rewards.Exists(PurchaseFlowController.IsAdRemoval)) return rewards;
        rewards.Add(
            entry.RemoveAdsMinutes < 1 ? new(GameResourceType.NoAds, 1) : new(GameResourceType.TimedNoAds, entry.RemoveAdsMinutes));
        return rewards;
    }

    /// <summary>The rewards of a storefront that the game can show.</summary>
    public static List<Reward> RewardsOf(IEnumerable<ShopRewardDto> listed)
    {
        List<Reward> rewards = [];
        foreach (var reward in listed)
        {
            if (reward.Amount > 0 && TryGetResourceType(reward.Id, out var type)) rewards.Add(new Reward(type, reward.Amount));
        }

        return rewards;
    }

    /// <summary>Grants the catalogue's row of the delivered product; false if it has none.</summary>
    public static bool TryGrantCatalogueRow(PurchaseDelivery delivery)
    {
        var row = FindRow(delivery.ProductId);
        Grant(row, delivery);
        return row != null;
    }

    /// <param name="delivery">Null for a grant by the options panel.</param>
    public static void Grant(ShopManifestEntry? entry, PurchaseDelivery? delivery)
    {
        if (entry == null) return;
        delivery ??= PurchaseDelivery.Simulated(entry.ProductId);
        ShopPurchaseFlags.MarkPurchased(entry.HideAfterPurchaseKey);
        List<Reward>? pinned = null;
        foreach (var offer in entry.Sellers)
        {
            s_sellers.GetValueOrDefault(offer)?.OnGranted(delivery);
            if (offer is ShopOfferKind.Welcome or ShopOfferKind.OnePlusOne) pinned = PackageOf(offer, entry) ?? pinned;
        }

        var rewards = pinned ?? BuildBundle(entry);
        if (rewards.Count == 0) return;

        // An offer that is gone pins no package, and reveals none.
        bool isRevealed = pinned != null
            || (PurchaseFlowController.RevealsOnPurchase(entry) && PurchaseFlowController.Instance != null
            && !delivery.IsSimulated);
        Pay(rewards, entry.ProductId, delivery, isRevealed);
    }

    /// <summary>Grants the rewards that the delivery lists: a storefront's, or those of a record that is replayed.</summary>
    public static bool GrantDynamic(PurchaseDelivery delivery)
    {
        ShopPurchaseFlags.MarkPurchased(FindFamily(delivery.ProductId)?.HideAfterPurchaseKey);
        List<Reward> rewards = [];
        foreach (var listed in (delivery.Rewards ?? []).Where(static listed => listed is { Amount: > 0 }))
        {
            if (TypeOf(listed) is { } type) rewards.Add(new Reward(type, type == GameResourceType.NoAds ? 1 : listed.Amount));
            else Log.Error(
                $"[Shop] Storefront reward id '{listed.Type}' on '{delivery.ProductId}' is not mapped for this game — "
                + "not granted.");
        }

        if (rewards.Count == 0) return false;

        // No reveal follows a replay, so nothing would start minutes that were held back for one.
        bool isRevealed = PurchaseFlowController.Instance != null && !delivery.IsRestore;

        // An offer also learns of a purchase that is replayed: it may owe more than the record lists, such as a free pack.
        using var step = GlobalSave.BeginStep();
        bool isPaid = Pay(rewards, delivery.ProductId, delivery, isRevealed).Emitted;
        foreach (var offer in FindRow(delivery.ProductId)?.Sellers ?? []) s_sellers.GetValueOrDefault(offer)?.OnGranted(delivery);
        return isPaid;
    }

    public static bool GrantRemoveAdsEntitlement(PurchaseDelivery delivery)
    {
        Pay([new Reward(GameResourceType.NoAds, 1)], delivery.ProductId, delivery, isRevealed: false);
        return true;
    }

    /// <summary>Records of catalogue products name some resources by their type, such as "Piercing".</summary>
    static GameResourceType? TypeOf(IAPReward reward)
    {
        if (TryGetResourceType(reward.Type, out var type)) return type;
        if (reward.Type == "life") return GameResourceType.Life;
        return Enum.GetNames<GameResourceType>().Contains(reward.Type) ? Enum.Parse<GameResourceType>(reward.Type!) : null;
    }

    static List<Reward> BuildBundle(ShopManifestEntry entry)
    {
        var rewards = RewardsOf(entry);
        int moves = entry.LevelEndOffer ? LevelEndOfferMoves.Take() : 0;
        if (moves > 0 && !string.IsNullOrEmpty(LevelController.SessionId)) rewards.Add(new Reward(GameResourceType.Moves, moves));
        return rewards;
    }

    /// <param name="isRevealed">Timed rewards start only after a screen has shown them.</param>
    static GrantResult Pay(List<Reward> rewards, string? productId, PurchaseDelivery delivery, bool isRevealed)
    {
        using var deferral = isRevealed ? TimedRewards.DeferActivation() : null;
        return EconomyService.Instance.Grant(rewards, TransactionFor(productId, delivery));
    }

    sealed record Seller(Action<PurchaseDelivery> OnGranted, Func<string, IEnumerable<ShopReward>?>? Package);
}
