using Core.Analytics;
using Core.Economy;
using Core.Events;
using Core.Shop.Data;
using DorvoBrumo.IAP;

namespace Core.LiveOps.WatchAndWinOffer;

/// <summary>
/// Deckchair Cinema: a daily ladder of rewards for videos. Reached steps are banked, and no new day starts before the bank is paid.
/// </summary>
public sealed class WatchAndWinOfferService : TimedRoundService<WatchAndWinOfferService, WatchAndWinOfferState>,
    IEventHandler<ReturnFromLevelEvent>
{
    public const string Key = "watch_and_win_offer";
    public const string LogTag = "[WatchAndWinOffer]", StateKey = "watch_and_win_offer_state", AdPlacement = "watch_and_win_offer";

    [Authored] WatchAndWinOfferTuningConfig? m_tuningConfig;

    readonly WatchAndWinOfferReports m_reports;
    IProgressOfferSchedule? m_schedule;
    (string? EventId, string? AttemptId, string? ViewId)? m_pendingAd;

    public WatchAndWinOfferService() : base(Key, StateKey, LogTag) =>
        m_reports = new WatchAndWinOfferReports(this);

    public override LiveOpsButtonId ButtonId => new("WatchAndWinOffer", LiveOpsButtonGroup.TimedOffer, 8);

    /// <summary>The switch stops neither a running day nor the payment of the bank.</summary>
    protected override bool IsSwitchedOn => HasEvent || HasBankedRewards || WatchAndWinOfferConfig.Enabled;

    public override int UnlockLevel => WatchAndWinOfferConfig.UnlockLevel;

    public override bool IsTeaserCandidate => !IsUnlocked && WatchAndWinOfferConfig.Enabled && !IsClosedToPlayer;

    public override bool HasActiveEvent => WatchAndWinOfferModel.IsLive(State, NowMs);

    public bool IsPayer => IAPService.Instance.History.HasEverPurchased;

    bool IsClosedToPlayer => IsPayer && !WatchAndWinOfferFeature.IsForBuyers;

    public bool IsScheduleWindowOpen => CurrentWindow.Active;

    public long NextWindowStartMs => CurrentWindow.NextStartMs;

    public bool IsFinishedForPlayer => HasEvent && State.AllStepsClaimed;

    public bool ShouldShowMenuIcon => HasActiveEvent && !IsFinishedForPlayer;

    public bool NeedsAutoShow => ShouldShowMenuIcon && !State.IntroShown;

    public int AdsWatched => State.AdsWatched;

    /// <summary>The day's, or without one those that the next would get.</summary>
    public IReadOnlyList<WatchAndWinOfferStepDto?> Steps =>
        HasEvent && State.StepCount > 0 ? State.Steps : WatchAndWinOfferConfig.GetSteps();

    public int StepCount => Steps.Count;

    public int TotalAdsRequired => GetStepAdsRequired(StepCount - 1);

    public float Progress01 => WatchAndWinOfferModel.Progress01(State);

    public int AdsToNextStep => WatchAndWinOfferModel.AdsToNextStep(State);

    public bool CanWatchAd => m_pendingAd == null && WatchAndWinOfferModel.CanWatchAd(State, NowMs);

    public bool HasBankedRewards => State.BankedSteps.Count > 0;

    protected override bool PlaysOn => HasEvent || HasBankedRewards;

    ProgressOfferWindow CurrentWindow => (m_schedule ??= WatchAndWinOfferConfig.GetSchedule()).Resolve(NowMs);

    public override void OnCreate()
    {
        WatchAndWinOfferConfig.Tuning = m_tuningConfig;
        base.OnCreate();
        EventManager.AddListener<ReturnFromLevelEvent>(this);
    }

    public override void Validate() => WatchAndWinOfferConfig.Validate();

    /// <summary>A remote window may have arrived meanwhile.</summary>
    public override void OnFocus(bool hasFocus)
    {
        if (hasFocus) m_schedule = null;
        base.OnFocus(hasFocus);
    }

    public void OnEventReceived(ref ReturnFromLevelEvent evt) => Tick();

    public override double CalculatePriorityScore() => ScoreByLength(WatchAndWinOfferConfig.DurationMs);

    public int GetStepAdsRequired(int index) => Math.Max(0, Steps.ElementAtOrDefault(index)?.AdsRequired ?? 0);

    public List<ShopReward> GetStepRewards(int index) => Steps.ElementAtOrDefault(index)?.ToShopRewards() ?? [];

    public bool IsStepClaimed(int index) => State.IsStepClaimed(index);

    public void MarkOpened() => MarkIntroduced();

    public void NotifyScreenClosed()
    {
        if (IsEnded) Tick();
    }

    public void DebugResetEvent()
    {
        if (HasEvent && !State.SettledSent) m_reports.Cancelled();
        State = new WatchAndWinOfferState();
        m_pendingAd = null;
        m_schedule = null;
        WatchAndWinOfferBundle.ClearCache();
        SaveTickAndNotify();
    }

    public List<Reward> GetBankedRewardsAggregated() => Reward.Aggregate(WatchAndWinOfferModel.AllBankedRewards(State));

    /// <summary>Holds the day until <see cref="RegisterAdWatched"/> or <see cref="CancelAd"/>.</summary>
    public bool BeginAd(string? adAttemptId, string? viewId)
    {
        if (!CanWatchAd) return false;
        m_pendingAd = (EventId, adAttemptId, viewId);
        return true;
    }

    public void CancelAd() => m_pendingAd = null;

    public WatchAndWinOfferAdPayout RegisterAdWatched()
    {
        var ad = m_pendingAd;
        m_pendingAd = null;
        var payout = HasEvent && !State.Settled && (ad == null || ad.Value.EventId == EventId)
            ? CreditAd(ad?.AttemptId, ad?.ViewId) : WatchAndWinOfferAdPayout.None;
        if (!payout.Credited)
        {
            Log.Warning($"{LogTag} a rewarded ad taken in '{ad?.EventId}' paid out with that day no longer on record — "
                + "nothing credited.");
        }
        else if (IsEnded)
        {
            Log.Message($"{LogTag} the day '{EventId}' closed while the ad was up — credited to it anyway; it settles now.");
        }

        TickAndNotify();
        return payout;
    }

    /// <param name="isAutoClaim">The player hasn't seen the results.</param>
    public void ClaimBankedRewards(bool isAutoClaim)
    {
        if (!HasBankedRewards) return;

        foreach (var step in State.BankedSteps.ToArray())
        {
            var day = DayFor(step.EventId);
            if (Pay(step).AppliedReason == ChangeReasons.Duplicate) continue;
            m_reports.StepClaimed(step, day, isAutoClaim);
            TrySettleAllClaimed(day);
        }

        RaiseChanged();
    }

    public void NotifyScreenOpening(OpenCause cause) => m_reports.ScreenOpening(cause);

    /// <returns>Null without a day.</returns>
    public WatchAndWinOfferView? OpenMainView() => HasEvent ? m_reports.MainOpened() : null;

    public void CloseView(WatchAndWinOfferView? view) => m_reports.Closed(view);

    public void NotifyResultsOpened()
    {
        if (State.BankedSteps is [var first, ..])
            m_reports.ResultsOpened(DayFor(first.EventId) ?? new WatchAndWinOfferState { EventId = first.EventId });
    }

    public void NotifyResultsClosed() => m_reports.ResultsClosed();

    /// <summary>May be called in every frame: each stretch in which a day's button is seen counts once.</summary>
    public void ReportMenuFace(bool visible) => m_reports.MenuFace(visible);

    protected override void OnStateLoaded()
    {
        m_pendingAd = null;
        m_reports.ForgetMenuFace();
        State.EnsureCollections();
        if (WatchAndWinOfferModel.MigrateLegacyBank(State, GrantIds.New())) Save();
    }

    protected override void ReportStarted(bool isMigrated)
    {
        if (!State.Settled) m_reports.Started(isMigrated);
    }

    protected override int CountOwed() => State.BankedSteps.Count;

    protected override void TickLifecycle()
    {
        // A video that is showing belongs to the day in which it began.
        if (m_pendingAd != null && HasEvent) return;
        if (WatchAndWinOfferModel.Settle(State, NowMs)) OnDaySettled();
        if (WatchAndWinOfferModel.CanClear(State)) ClearEvent();
    }

    protected override void BeginDueRound()
    {
        if (HasEvent || HasBankedRewards || IsClosedToPlayer) return;
        if (CurrentWindow is not { Active: true } window || !WatchAndWinOfferConfig.HasRunnableLadder) return;
        Begin(WatchAndWinOfferModel.Roll($"wwo_{window.StartMs}", window.StartMs, window.EndMs, WatchAndWinOfferConfig.GetSteps(),
            State, WatchAndWinOfferConfig.ConfigVersion, NowMs));
    }

    void OnDaySettled()
    {
        if (State.AllStepsClaimed) TrySettleAllClaimed(State);
        else ReportExpired();
        Save();
        RaiseChanged();
    }

    void ClearEvent()
    {
        State = WatchAndWinOfferModel.Rolled(State);
        Save();
        RaiseChanged();
    }

    WatchAndWinOfferAdPayout CreditAd(string? attemptId, string? viewId)
    {
        var reached = WatchAndWinOfferModel.RecordAdWatched(State);
        var banked = reached.ConvertAll(index =>
            WatchAndWinOfferModel.BankStep(State, index, GetStepRewards(index), GrantIds.New(), attemptId));
        Save();
        foreach (var step in banked) m_reports.StepReached(step, viewId);
        return new(EventId, Progress01, AdsWatched, reached, reached.ConvertAll(GetStepRewards));
    }

    GrantResult Pay(WatchAndWinOfferBankedStep step)
    {
        var transaction = EconomyTransaction.For(EconomySources.Offer(FeatureKey), PaymentMethod.Ad)
            .WithOffer(FeatureKey, step.EventId).WithGrant(step.GrantId).WithAnnouncement(AnnouncementSource.ResultClaim);
        if (step.StepNumber is { } number) transaction.WithSourceId(number);
        var result = EconomyService.Instance.Grant(Reward.ToRewards(step.Rewards), transaction);
        WatchAndWinOfferModel.RemoveBankedStep(State, step.GrantId);
        Save();
        return result;
    }

    WatchAndWinOfferState? DayFor(string? eventId) =>
        HasEvent && EventId == eventId ? State : State.PreviousDay?.EventId == eventId ? State.PreviousDay : null;

    void ReportExpired()
    {
        var (hadSentExpired, hadSentSettled) = (State.ExpiredEventSent, State.SettledSent);
        State.ExpiredEventSent = true;
        State.SettledSent = true;
        Save();
        if (!hadSentExpired) m_reports.Expired();
        if (!hadSentSettled) m_reports.Settled(State, "expired");
    }

    /// <summary>A finished day counts as settled when its last step is paid, before or after its end.</summary>
    void TrySettleAllClaimed(WatchAndWinOfferState? day)
    {
        if (day is not { SettledSent: false, AllStepsClaimed: true }) return;
        if (WatchAndWinOfferModel.BankedCount(State, day.EventId) > 0) return;
        day.SettledSent = true;
        Save();
        m_reports.Settled(day, "all_steps_claimed");
    }
}

/// <summary>What one video has brought.</summary>
/// <param name="EventId">The day that was credited; null if nothing was.</param>
/// <param name="ClaimedRewards">One list for each of the claimed steps.</param>
public sealed record WatchAndWinOfferAdPayout(
    string? EventId, float Progress01, int AdsWatched, List<int> ClaimedSteps, List<List<ShopReward>> ClaimedRewards)
{
    public static WatchAndWinOfferAdPayout None => new(null, 0, 0, [], []);

    public bool Credited => !string.IsNullOrEmpty(EventId);
}

/// <summary>A reached step that waits to be paid.</summary>
public sealed class WatchAndWinOfferBankedStep
{
    public string? EventId { get; init; }

    /// <summary>Null for what came from the bank of an old save.</summary>
    public int? StepNumber { get; init; }

    public List<ShopReward> Rewards { get; init; } = [];

    public string? GrantId { get; init; }

    public string? AdAttemptId { get; init; }
}

/// <summary>One opening of the screen or the results; its id ties their reports together.</summary>
public sealed record WatchAndWinOfferView(string ViewType, string OpenMethod, WatchAndWinOfferState Day)
{
    public string ViewId { get; } = Guid.NewGuid().ToString("N");
}
