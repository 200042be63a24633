using Core.Analytics.Offers;
using Core.Economy;
using Core.Shop.Data;
using Core.UI;
using DorvoBrumo.Backend;
using DorvoBrumo.IAP;
using DorvoBrumo.Retention;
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

    /// <summary>The whole catalogue.</summary>
    public static List<ShopManifestEntry> Rows =>
        ShopManifestAsset.LoadDefault() is var catalogue && catalogue != null ? catalogue.Entries : [];

    /// <summary>Call before the services are created.</summary>
    public static void Hook()
    {
        IAPService.ConfigureProducts -= Configure;
        IAPService.ConfigureProducts += Configure;
    }

    /// <summary>Called by an offer's service when it is created, to sell the rows that carry its flag.</summary>
    /// <param name="goodsOf">What its card shows for the product just now; null if it doesn't sell it.</param>
    /// <param name="onGranted">
    /// Marks the purchase on the round that has sold it, and returns whether there is such a round: it then reveals what is paid,
    /// and hands out the companions. The payment follows at once.
    /// </param>
    /// <param name="revealsTime">The round's reveal also starts the timed rewards.</param>
    public static void Join(
        ShopOfferKind offer, Func<string, PurchaseGoods?> goodsOf, Func<PurchaseDelivery, bool> onGranted,
        bool revealsTime = false) => s_sellers[offer] = new Seller(goodsOf, onGranted, revealsTime);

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
            iap.SetGoodsProvider(row.ProductId, () => SoldGoodsOf(row));
        }
    }

    /// <summary>As purchases and the server name them.</summary>
    public static List<IAPReward> ToRecord(IEnumerable<Reward> rewards) =>
        [.. rewards.Select(
            static reward => new IAPReward(ShopRewardIds.FromResourceTypeName(reward.Type.ToString()), reward.Amount))];

    public static PurchaseGoods GoodsOf(IEnumerable<ShopReward> shown, IEnumerable<ShopReward>? companions = null) =>
        new() { Shown = ToRecord(Reward.ToRewards(shown)), Companions = ToRecord(Reward.ToRewards(companions)) };

    /// <summary>Leaves out what this version doesn't know.</summary>
    public static List<Reward> FromRecord(IEnumerable<IAPReward>? listed)
    {
        List<Reward> rewards = [];
        foreach (var reward in (listed ?? []).Where(static reward => reward is { Amount: > 0 }))
        {
            if (TypeOf(reward) is { } type) rewards.Add(new Reward(type, type == GameResourceType.NoAds ? 1 : reward.Amount));
            else Log.Error($"[Shop] The reward id '{reward.Type}' is not mapped for this game — not granted.");
        }

        return rewards;
    }

    static IEnumerable<Seller> SellersOf(ShopManifestEntry? row) =>
        (row?.Sellers ?? []).Select(static offer => s_sellers.GetValueOrDefault(offer)).OfType<Seller>();

    static PurchaseGoods? SoldGoodsOf(ShopManifestEntry? row) =>
        SellersOf(row).Select(seller => seller.GoodsOf(row!.ProductId)).FirstOrDefault(static goods => goods != null);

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

    /// <summary>This version can hand out something of the step that the player doesn't have for good.</summary>
    public static bool CanDeliver(ShopStepDto? step, bool ownsAdRemoval) => ProductCatalog.ToIapRewards(step?.Rewards).Exists(reward =>
        reward.Amount > 0 && TypeOf(reward) is { } type && !(ownsAdRemoval && RewardTypes.IsAdRemoval(type)));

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
        if (entry.LevelEndOffer && delivery.Goods != null)
        {
            Egos.Grant(delivery);
            return;
        }

        int moves = entry.LevelEndOffer ? LevelEndOfferMoves.TakeForAttempt() : 0;
        Deliver(entry, delivery, moves > 0 ? [new Reward(GameResourceType.Moves, moves)] : []);
    }

    /// <summary>Grants a product of the server's storefront, or one that no version of the catalogue knows any more.</summary>
    /// <returns>False if there is nothing to grant.</returns>
    public static bool GrantDynamic(PurchaseDelivery delivery)
    {
        ShopPurchaseFlags.MarkPurchased(FindFamily(delivery.ProductId)?.HideAfterPurchaseKey);
        return FromRecord(delivery.Goods?.All).Count > 0 && Deliver(FindRow(delivery.ProductId), delivery, []);
    }

    public static bool GrantRemoveAdsEntitlement(PurchaseDelivery delivery)
    {
        Reward[] removal = [new(GameResourceType.NoAds, 1)];
        if (IsNew(delivery) && PurchaseFlowController.Instance == null) PaidUnseen.Add(removal);
        EconomyService.Instance.Grant(removal, TransactionFor(delivery.ProductId, delivery));
        return true;
    }

    /// <summary>Pays what was sold, once. Companions that no round hands out are paid with it.</summary>
    /// <exception cref="InvalidOperationException">
    /// Nobody knows what the product holds. It then counts as not delivered, and is tried again.
    /// </exception>
    static bool Deliver(ShopManifestEntry? row, PurchaseDelivery delivery, List<Reward> extra)
    {
        if (EconomyService.Instance.WasPaid(delivery.GrantId)) return true;
        if (delivery.Goods?.Companions == null && SoldGoodsOf(row) is { } now)
        {
            var shown = delivery.Goods?.Shown ?? now.Shown;
            delivery.Goods = new PurchaseGoods { Shown = shown, Companions = now.Companions, Note = now.Note };
        }

        var seller = SellersOf(row).FirstOrDefault(each => IsTaken(each, delivery));
        List<Reward> rewards = [.. delivery.Goods != null ? FromRecord(delivery.Goods.Shown) : RewardsOf(row!), .. extra];
        bool isOffer = row?.Sellers.Any() == true || delivery.Goods?.Companions != null;
        if (isOffer && seller == null)
        {
            rewards.AddRange(FromRecord(delivery.Goods?.Companions));
            if (rewards.Count == 0)
                throw new InvalidOperationException($"[Shop] No offer says what '{delivery.ProductId}' holds — nothing granted.");
        }

        // Timed rewards start only after a screen has shown them. No screen follows a replay in the shop.
        bool isUnseen = isOffer ? seller == null : IsNew(delivery) && !PurchaseFlowController.WillReveal(delivery.ProductId);
        if (isUnseen) PaidUnseen.Add(rewards);
        else if (isOffer) RewardCoinCollector.LeaveOutAtOnce();
        bool isRevealed = isUnseen || (isOffer ? seller!.RevealsTime : IsNew(delivery));
        using var deferral = isRevealed ? TimedRewards.DeferActivation() : null;
        if (rewards.Count > 0) EconomyService.Instance.Grant(rewards, TransactionFor(delivery.ProductId, delivery));
        return true;
    }

    /// <summary>The player expects to see it arrive.</summary>
    static bool IsNew(PurchaseDelivery delivery) => delivery is { IsSimulated: false, IsRestore: false };

    /// <summary>An offer that fails must not cost the player what was bought.</summary>
    static bool IsTaken(Seller seller, PurchaseDelivery delivery)
    {
        try { return seller.OnGranted(delivery); }
        catch (Exception exception)
        {
            Log.Exception(exception);
            return false;
        }
    }

    /// <summary>Records of catalogue products name some resources by their type, such as "Piercing".</summary>
    static GameResourceType? TypeOf(IAPReward reward)
    {
        if (TryGetResourceType(reward.Type, out var type)) return type;
        if (reward.Type == "life") return GameResourceType.Life;
        return Enum.GetNames<GameResourceType>().Contains(reward.Type) ? Enum.Parse<GameResourceType>(reward.Type!) : null;
    }

    sealed record Seller(Func<string, PurchaseGoods?> GoodsOf, Func<PurchaseDelivery, bool> OnGranted, bool RevealsTime);
}
