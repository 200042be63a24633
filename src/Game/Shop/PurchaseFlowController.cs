using Core.Analytics.Offers;
using Core.Economy;
using Core.Shop.Data;
using Core.Texts;
using Core.UI;
using DorvoBrumo.Backend;
using DorvoBrumo.IAP;

namespace Core.Shop;

/// <summary>
/// Covers the wait for the store, tells the player how a purchase ended, and keeps what was bought for its reveal.
/// </summary>
public sealed class PurchaseFlowController : Component
{
    /// <summary>Coins of purchases that are paid and still being saved, before they are announced.</summary>
    readonly List<GrantedCoins> m_grantedCoins = [];

    /// <summary>By the product of a purchase that isn't announced yet. Several can wait for the disk at once.</summary>
    readonly Dictionary<string, bool> m_ownedAdRemovalBeforeGrant = [];

    Reveal? m_pendingReveal;

    /// <summary>What has just been paid, until its purchase is announced.</summary>
    PurchaseDelivery? m_delivery;

    IAPService? m_store;

    public static PurchaseFlowController? Instance { get; private set; }

    /// <summary>Coins that the reveal behind a "Thank you" will show, from their grant on.</summary>
    public long PendingCoins => (m_grantedCoins.Count > 0 ? m_grantedCoins.Sum(static granted => granted.Amount) : 0)
        + (m_pendingReveal != null ? Reward.Total(m_pendingReveal.Rewards, GameResourceType.Coin) : 0);

    static UIController Hub => UIController.Instance!;

    static BackendShop? Storefront => BackendService.Instance.Shop;

    /// <summary>Offers reveal what they sell on their own screens.</summary>
    public static bool RevealsOnPurchase(ShopManifestEntry? entry) => entry is { LevelEndOffer: false } && !entry.Sellers.Any();

    /// <summary>A purchase of the product that is paid now will be shown by the controller.</summary>
    public static bool WillReveal(string? productId) => Instance != null && IsShopProduct(productId)
        && ShopProductRegistrar.FindRow(productId) is not { LevelEndOffer: true };

    public static bool IsAdRemoval(Reward reward) => RewardTypes.IsAdRemoval(reward.Type);

    public static bool OwnsPermanentAdRemoval() => IAPService.Instance.RemoveAdsOwned;

    public override void OnEnable()
    {
        Instance = this;
        m_store = IAPService.Instance;
        m_store.IsCovered = true;
        m_store.PurchaseStarted += OnPurchaseStarted;
        m_store.FreshPurchaseProcessing += OnFreshPurchaseProcessing;
        m_store.Delivered += OnDelivered;
        m_store.Purchased += OnPurchased;
        m_store.PurchaseFailed += OnPurchaseFailed;
        EconomyService.Instance.Given += OnGiven;
    }

    public override void OnDisable()
    {
        if (ReferenceEquals(Instance, this)) Instance = null;
        (m_pendingReveal, m_delivery) = (null, null);
        m_grantedCoins.Clear();
        m_ownedAdRemovalBeforeGrant.Clear();
        if (m_store == null) return;
        m_store.IsCovered = false;
        m_store.PurchaseStarted -= OnPurchaseStarted;
        m_store.FreshPurchaseProcessing -= OnFreshPurchaseProcessing;
        m_store.Delivered -= OnDelivered;
        m_store.Purchased -= OnPurchased;
        m_store.PurchaseFailed -= OnPurchaseFailed;
        EconomyService.Instance.Given -= OnGiven;
    }

    public void RevealPendingRewards()
    {
        if (m_pendingReveal is not var (rewards, isAdRemoval, offer)) return;
        m_pendingReveal = null;
        if (offer != null) OfferAnalytics.SendViewOpen(offer.Value, "results");
        if (isAdRemoval) Hub.ShowNoAdsResults(rewards, null, OnClosed);
        else Hub.ShowShopResults(rewards, null, OnClosed);

        void OnClosed()
        {
            if (offer != null) OfferAnalytics.SendViewClose(offer.Value, "results");
        }
    }

    /// <summary>Starts the timed rewards that were deferred for the reveal, without showing it.</summary>
    public void DiscardPendingRewards()
    {
        if (m_pendingReveal == null) return;
        m_pendingReveal = null;
        ReleaseBankedUnlimited();
    }

    [Callable]
    public void ReleaseBankedUnlimited() => TimedRewards.ActivateAllBanked();

    static bool IsShopProduct(string? productId) =>
        ShopProductRegistrar.FindRow(productId) != null
        || (Storefront is { } shop && (shop.TryPeekPending(productId, out _) || shop.KnownSkus.Contains(productId!)));

    /// <summary>Its offer shows what it has sold, or the menu does where that is gone.</summary>
    static bool IsShownElsewhere(string? productId) => Storefront?.TryPeekPending(productId, out _) != true
        && (ShopProductRegistrar.FindRow(productId) is { } row ? !RevealsOnPurchase(row) : !PaidUnseen.IsEmpty);

    static List<Reward> RewardsToReveal(string productId, PurchaseDelivery delivery)
    {
        if (IsShownElsewhere(productId)) return PaidUnseen.Take();
        var row = ShopProductRegistrar.FindRow(productId);
        var link = Storefront != null && Storefront.TryPeekPending(productId, out var pending) ? pending : null;
        return delivery.Goods != null ? ShopProductRegistrar.FromRecord(delivery.Goods.Shown)
            : link != null ? ShopProductRegistrar.RewardsOf(link.Rewards)
            : row != null ? ShopProductRegistrar.RewardsOf(row) : [];
    }

    /// <param name="reason">Why something that the player has bought isn't there yet.</param>
    static void TellOfWait(string reason) => Hub.ShowWarningText(Loc.Get(reason switch
    {
        IAPService.DeferredReason => "shop.payment_waits",
        IAPService.UnansweredReason => "shop.store_is_slow",
        IAPService.UnsavedReason => "shop.paid_but_unsaved",
        _ => "shop.paid_and_on_its_way",
    }));

    void OnGiven(Reward reward, EconomyTransaction transaction)
    {
        if (reward.Type != GameResourceType.Coin || transaction is not { Payment: PaymentMethod.Iap, Restore: false }) return;
        if (transaction.ProductId is not { } product || !IsShopProduct(product) || IsShownElsewhere(product)) return;
        m_grantedCoins.Add(new GrantedCoins(product, transaction.GrantId, reward.Amount));
        RewardCoinCollector.LeaveOutAtOnce();
    }

    void OnPurchaseStarted(string productId) => Hub.PurchaseProgress.Show();

    /// <summary>Comes once more after the grant if the disk hasn't taken the goods.</summary>
    void OnFreshPurchaseProcessing(string productId) =>
        m_ownedAdRemovalBeforeGrant.TryAdd(productId, OwnsPermanentAdRemoval());

    void OnDelivered(PurchaseDelivery delivery) => m_delivery = delivery;

    void OnPurchased(string productId)
    {
        var delivery = m_delivery;
        m_ownedAdRemovalBeforeGrant.Remove(productId, out bool ownedBefore);
        // Others of the same product may still be saved.
        m_grantedCoins.RemoveAll(granted => granted.GrantId == delivery?.GrantId);
        Uncover();
        if (delivery is { IsRestore: false } && IAPService.RemoveAdsSkuFamily.Contains(productId)
            && Storefront?.TryPeekPending(productId, out _) != true)
        {
            Announce(productId, [new Reward(GameResourceType.NoAds, 1)], isAdRemoval: true);
            return;
        }

        // Without one, the store has only reported again what was paid before.
        if ((delivery == null || !IsShopProduct(productId)) && PaidUnseen.IsEmpty) return;
        var rewards = delivery == null ? PaidUnseen.Take() : RewardsToReveal(productId, delivery);
        if (ownedBefore) rewards.RemoveAll(IsAdRemoval);
        else if (OwnsPermanentAdRemoval()) rewards.RemoveAll(static reward => reward.Type == GameResourceType.TimedNoAds);
        Announce(productId, rewards);
    }

    void OnPurchaseFailed(string productId)
    {
        Uncover();
        if (m_store!.DeferralReason == IAPService.UnsavedReason)
        {
            // The goods are there, and only their reveal waits for the disk. The player may need them now.
            m_grantedCoins.RemoveAll(granted => granted.ProductId == productId);
            ReleaseBankedUnlimited();
        }
        else m_ownedAdRemovalBeforeGrant.Remove(productId);

        if (m_store.DeferralReason is { } reason) TellOfWait(reason);
        else if (IsShopProduct(productId)) ShowFailure();
    }

    /// <summary>
    /// The "Thank you" of another purchase makes way. The menu then reveals what that has brought; in a level, where the player may
    /// need it, it counts at once.
    /// </summary>
    void ShowFailure()
    {
        // Taken out first, or the counter would leave its coins out twice.
        var unseen = m_pendingReveal?.Rewards;
        DiscardPendingRewards();
        if (unseen != null && Hub.MainUI.IsActive) PaidUnseen.Add(unseen);
        Hub.ShowPurchaseFailedUI(true);
        if (!PaidUnseen.IsEmpty) PaidUnseen.RevealSoon();
    }

    void Uncover()
    {
        m_delivery = null;
        if (!m_store!.IsWaitingForStore) Hub.PurchaseProgress.Close();
    }

    /// <summary>Says "Thank you", which leads on to the reveal. It joins that of an earlier purchase that is still to come.</summary>
    void Announce(string productId, List<Reward> rewards, bool isAdRemoval = false)
    {
        // First, since a "Thank you" that is just being closed drops what waits for it.
        Hub.ShowPurchaseCompletedUI(true);
        OfferContext? offer = OfferPurchaseTracker.TryTakeLastGranted(productId, out var context) ? context : null;
        if (rewards.Count == 0) return;
        m_pendingReveal = m_pendingReveal is { } earlier
            ? new Reveal(Reward.Aggregate(earlier.Rewards.Concat(rewards)), isAdRemoval && earlier.IsAdRemoval, offer ?? earlier.Offer)
            : new Reveal(rewards, isAdRemoval, offer);
    }

    readonly record struct GrantedCoins(string ProductId, string? GrantId, long Amount);

    /// <param name="Offer">What the reveal is reported for.</param>
    sealed record Reveal(List<Reward> Rewards, bool IsAdRemoval, OfferContext? Offer);
}
