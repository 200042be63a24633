using Core.Analytics;
using Core.Analytics.Offers;
using Core.Economy;
using Core.Shop;
using Core.Shop.Data;
using DorvoBrumo.IAP;
using DorvoBrumo.Retention;

namespace Core.LiveOps.WelcomeOffer;

/// <summary>Beachcomber's Kit: one package, offered once to a player who has kept coming back, and never again.</summary>
public sealed class WelcomeOfferService()
    : PresentedRoundService<WelcomeOfferService, WelcomeOfferState>(Key, StateKey, LogTag), ILiveOpsOffer
{
    public const string Key = "welcome_offer";
    public const string LogTag = "[WelcomeOffer]", StateKey = "welcome_offer_state";
    const string LastCompletedIdKey = "welcome_offer_last_completed_id";

    [Authored] WelcomeOfferRewardConfig? m_rewardConfig;

    readonly OfferViewReport m_screenView = new(), m_resultsView = new();
    OfferContext? m_lastSettledContext;

    public static bool HasEverCompleted => !string.IsNullOrEmpty(Config.Get(LastCompletedIdKey, ""));

    public override LiveOpsButtonId ButtonId => new("WelcomeOffer", LiveOpsButtonGroup.PinnedOffer, 2);

    protected override bool IsSwitchedOn => WelcomeOfferFeature.Enabled;

    public override int UnlockLevel => WelcomeOfferConfig.Settings.UnlockLevel;

    public int ContentVersion => State.HasEvent ? State.ContentVersion : -1;

    public OfferContext AnalyticsContext => new(FeatureKey, EventId, WelcomeOfferSettings.NonBlank(ProductId));

    public bool Purchased => State.Purchased;

    public string ProductId => State.HasEvent ? State.ProductId : WelcomeOfferConfig.Settings.ProductId;

    public OfferItems AnalyticsItems => OfferItems.FromShopRewards(GetOfferRewards());

    /// <summary>Paid, and not yet shown. A restart forgets them.</summary>
    public IReadOnlyList<Reward> PendingRevealRewards { get; private set; } = [];

    public bool HasPendingRevealRewards => PendingRevealRewards.Count > 0;

    static long SessionCount => RetentionAnalyticsService.Instance.SessionCount;

    public override void OnCreate()
    {
        base.OnCreate();
        ShopProductRegistrar.Join(ShopOfferKind.Welcome, GoodsOf, OnPurchaseGranted, revealsTime: true);
    }

    public override double CalculatePriorityScore() => ScoreByLength(WelcomeOfferConfig.DurationMs);

    /// <summary>Clears an offer that is bought or has run out. No other follows it.</summary>
    public void AcknowledgeResults()
    {
        if (IsFeatureEnabled && HasUnseenResults) ClearEvent(completedId: EventId);
    }

    /// <summary>Also marks the intro as seen.</summary>
    public void NotifyScreenOpened(OpenCause cause)
    {
        if (!State.HasEvent) return;
        string view = HasUnseenResults ? OfferViewReport.Results : NeedsStartIntro ? OfferViewReport.Intro : OfferViewReport.Main;
        m_screenView.Opened(AnalyticsContext, view, cause);
        if (NeedsStartIntro) MarkIntroduced();
    }

    public void NotifyScreenClosed()
    {
        m_screenView.Closed();
        Tick();
        AcknowledgeResults();
    }

    public void NotifyResultsOpened() =>
        m_resultsView.Opened(m_lastSettledContext ?? AnalyticsContext, OfferViewReport.Results, OpenCause.Auto);

    public void NotifyResultsClosed() => m_resultsView.Closed();

    public void DebugResetEvent()
    {
        PendingRevealRewards = [];
        if (IsUnsettled) ReportSettled("cancelled");
        ClearEvent(completedId: "");
        Tick();
    }

    public IReadOnlyList<ShopReward> GetOfferRewards() => State.Rewards ?? WelcomeOfferConfig.Settings.Rewards;

    public IEnumerable<ShopReward>? FindPinnedPackage(string productId) =>
        State.ProductId == productId && State.Rewards is { Count: > 0 } ? State.Rewards : null;

    /// <summary>Only records the purchase; the shop pays what was sold.</summary>
    /// <returns>Whether it was recorded.</returns>
    public bool OnPurchaseGranted(PurchaseDelivery delivery)
    {
        Tick();
        if (!State.HasEvent || Purchased || !delivery.MayBelongTo(EventId))
        {
            Refuse(delivery);
            return false;
        }

        State.Purchased = true;
        State.PurchaseGuid = delivery.PurchaseGuid;
        State.PurchaseGrantId = delivery.GrantId;
        PendingRevealRewards = Reward.Aggregate(delivery.Goods != null
            ? ShopProductRegistrar.FromRecord(delivery.Goods.Shown)
            : Reward.ToRewards(GetOfferRewards()));
        Save();
        OfferAnalytics.SendPurchased(AnalyticsContext, delivery, null, AnalyticsItems);
        if (State.Settled) RaiseChanged();
        else SettleEvent(expired: false);
        return true;
    }

    public void ConsumePendingRevealRewards()
    {
        if (!HasPendingRevealRewards) return;
        PendingRevealRewards = [];
        RaiseChanged();
    }

    protected override void OnStateLoaded()
    {
        (WelcomeOfferConfig.RewardConfig, PendingRevealRewards) = (m_rewardConfig, []);
        if (WelcomeOfferSettings.BackfillLegacyPackage(State, WelcomeOfferConfig.CatalogueDocument)) Save();
    }

    protected override void ReportStarted(bool isMigrated)
    {
        if (isMigrated) return; // older versions have reported this offer's start
        OfferAnalytics.SendStarted(AnalyticsContext, OfferCustomParams.Create()
            .Add("duration_hours", (EndMs - StartMs) / (double)TimeSpan.MillisecondsPerHour).Add("session_count", SessionCount));
    }

    protected override void TickLifecycle()
    {
        if (!IsUnlocked) return;
        if (IsUnsettled && !HasActiveEvent) SettleEvent(expired: true);
    }

    protected override void BeginDueRound()
    {
        if (State.HasEvent || HasEverCompleted) return;
        var settings = WelcomeOfferConfig.Settings;
        if (settings.AutoStart && SessionCount >= settings.MinSession) StartNewEvent(settings);
    }

    PurchaseGoods? GoodsOf(string productId) =>
        FindPinnedPackage(productId) is { } package ? ShopProductRegistrar.GoodsOf(package) : null;

    void StartNewEvent(WelcomeOfferSettings settings)
    {
        long now = NowMs;
        Begin(new WelcomeOfferState
        {
            EventId = $"wo_{now}",
            StartMs = now,
            EndMs = now + WelcomeOfferConfig.DurationMs,
            ProductId = settings.ProductId,
            Rewards = LiveOpsRewardDtos.Copy(settings.Rewards),
            ContentVersion = settings.ContentVersion,
        });
    }

    void SettleEvent(bool expired)
    {
        bool reportsExpiry = expired && !State.ExpiredEventSent;
        State.Settled = true;
        State.ExpiredEventSent = State.ExpiredEventSent || expired;
        Save();
        if (reportsExpiry) OfferAnalytics.SendExpired(AnalyticsContext);
        ReportSettled(expired ? "expired" : "purchased");
        RaiseChanged();
    }

    void ReportSettled(string reason)
    {
        m_lastSettledContext = AnalyticsContext;
        OfferAnalytics.SendSettled(AnalyticsContext, reason, pendingRewardCount: 0);
    }

    void ClearEvent(string completedId)
    {
        Config.Set(LastCompletedIdKey, completedId, ConfigFlags.Synced);
        State = new WelcomeOfferState();
        Save();
        RaiseChanged();
    }

    void Refuse(PurchaseDelivery delivery)
    {
        if (!State.HasEvent) Log.Warning($"{LogTag} purchase granted with no live offer — completion not recorded.");
        if (delivery.IsRestore) return;
        string offerId = WelcomeOfferSettings.NonBlank(delivery.ProductId) ?? ProductId;
        OfferAnalytics.SendPurchaseFailed(AnalyticsContext.WithOfferId(offerId), delivery.PurchaseGuid, offerId, "validation",
            State.HasEvent ? "already_purchased" : "no_active_instance");
    }
}
