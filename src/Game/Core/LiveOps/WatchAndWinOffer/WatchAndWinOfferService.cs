/*
 * Runs the daily video ladder. TickLifecycle settles a day that is over, clears it when the model
 * allows, then tries to start the next from the current schedule window. State holds the day, its
 * progress and the bank; without a day, the steps and duration come from WatchAndWinOfferConfig.
 * Players' videos and claims change State between ticks, and a video in progress postpones the
 * lifecycle until it is registered or cancelled.
 */
using Core.Economy;
using Core.Events;
using Core.Shop.Data;
using DorvoBrumo.IAP;

namespace Core.LiveOps.WatchAndWinOffer;

/// <summary>
/// Deckchair Cinema: a daily ladder of rewards for videos, for players who have never paid. Reached steps are banked, and no new
/// day starts before the bank is paid.
/// </summary>
public sealed partial class WatchAndWinOfferService()
    : TimedRoundService<WatchAndWinOfferService, WatchAndWinOfferState>(Key, StateKey,
        LogTag), IEventHandler<ReturnFromLevelEvent>
{
    public const string Key = "watch_and_win_offer";
    public const string LogTag = "[WatchAndWinOffer]", StateKey = "watch_and_win_offer_state", AdPlacement = "watch_and_win_offer";

    [Authored] WatchAndWinOfferTuningConfig? m_tuningConfig;

    /// <summary>
    /// Built on first use by CurrentWindow; setting it to null makes the next read build it from
    /// the configuration again.
    /// </summary>
    IProgressOfferSchedule? m_schedule;

    public override LiveOpsButtonId ButtonId => new("WatchAndWinOffer", LiveOpsButtonGroup.TimedOffer, 8);

    /// <summary>The switch stops neither a running day nor the payment of the bank.</summary>
    public override bool IsFeatureEnabled => HasEvent || HasBankedRewards || WatchAndWinOfferConfig.Enabled;

    public override int UnlockLevel => WatchAndWinOfferConfig.UnlockLevel;

    /// <summary>
    /// A running day or an unpaid bank stays reachable even if the unlock level has since been
    /// raised above the player's.
    /// </summary>
    public override bool IsUnlocked => HasEvent || HasBankedRewards || base.IsUnlocked;

    public override bool IsTeaserCandidate => !IsUnlocked && WatchAndWinOfferConfig.Enabled && !IsPayer;

    /// <summary>
    /// Narrower than HasEvent, which remains true for a day that is over until it is cleared.
    /// </summary>
    public override bool HasActiveEvent => WatchAndWinOfferModel.IsLive(State, NowMs);

    public bool IsPayer => IAPService.Instance.HasEverPurchased;

    public bool IsScheduleWindowOpen => CurrentWindow.Active;

    public long NextWindowStartMs => CurrentWindow.NextStartMs;

    public bool HasEvent => State.HasEvent;

    public bool IsFinishedForPlayer => HasEvent && State.AllStepsClaimed;

    public bool ShouldShowMenuIcon => HasActiveEvent && !IsFinishedForPlayer;

    /// <summary>
    /// True until MarkOpened has saved that this day's screen was opened, so a restart doesn't show
    /// it by itself again.
    /// </summary>
    public bool NeedsAutoShow => ShouldShowMenuIcon && !State.Opened;

    public int AdsWatched => State.AdsWatched;

    /// <summary>The day's, or without one those that the next would get.</summary>
    public IReadOnlyList<WatchAndWinOfferStepDto?> Steps =>
        HasEvent && State.StepCount > 0 ? State.Steps : WatchAndWinOfferConfig.GetSteps();

    public int StepCount => Steps.Count;

    /// <summary>
    /// Steps count videos from the start of the day, so the last one holds the total: steps at 1, 3
    /// and 6 need 6 videos, not 10. An empty ladder asks for index -1 and gets 0.
    /// </summary>
    public int TotalAdsRequired => GetStepAdsRequired(StepCount - 1);

    public float Progress01 => WatchAndWinOfferModel.Progress01(State);

    public int AdsToNextStep => WatchAndWinOfferModel.AdsToNextStep(State);

    ProgressOfferWindow CurrentWindow => (m_schedule ??= WatchAndWinOfferConfig.GetSchedule()).Resolve(NowMs);

    public override void OnCreate()
    {
        // The tuning is put in place before the base class starts up.
        WatchAndWinOfferConfig.Tuning = m_tuningConfig;
        base.OnCreate();
        EventManager.AddListener<ReturnFromLevelEvent>(this);
    }

    /// <summary>A remote window may have arrived meanwhile.</summary>
    public override void OnFocus(bool hasFocus)
    {
        if (hasFocus) m_schedule = null;
        base.OnFocus(hasFocus);
    }

    public void OnEventReceived(ref ReturnFromLevelEvent evt) => Tick();

    public override double CalculatePriorityScore() =>
        LiveOpsButtonPriority.Score(HasEvent ? EndMs - StartMs : WatchAndWinOfferConfig.DurationMs);

    /// <summary>
    /// An index outside the ladder gives 0, and a negative requirement is raised to 0.
    /// </summary>
    public int GetStepAdsRequired(int index) => Math.Max(0, Steps.ElementAtOrDefault(index)?.AdsRequired ?? 0);

    public List<ShopReward> GetStepRewards(int index) => Steps.ElementAtOrDefault(index)?.ToShopRewards() ?? [];

    public bool IsStepClaimed(int index) => State.IsStepClaimed(index);

    public void MarkOpened()
    {
        if (!HasEvent || State.Opened) return;
        State.Opened = true;
        Save();
    }

    public void NotifyScreenClosed()
    {
        // A day that ended while the screen was open moves on as soon as it closes.
        if (IsEnded) Tick();
    }

    public void DebugResetEvent()
    {
        // Must come before State is replaced, because the report reads the day that is being
        // thrown away.
        if (HasEvent && !State.SettledSent) SendSettled(State, "cancelled", Progress(State, EventId).Add("debug", 1));
        (State, m_pendingAd, m_schedule) = (new WatchAndWinOfferState(), null, null);
        WatchAndWinOfferBundle.ClearCache();
        SaveTickAndNotify();
    }

    protected override void OnStateLoaded()
    {
        (m_pendingAd, m_menuShownEventId) = (null, null);
        State.EnsureCollections();
        // Old banked rewards get a grant id on migration, and the save keeps that id for later
        // payments.
        if (WatchAndWinOfferModel.MigrateLegacyBank(State, GrantIds.New())) Save();
        if (HasEvent && !State.Settled && !State.StartedSent) SaveAndSendStarted(migrated: true);
    }

    protected override void TickLifecycle()
    {
        // A video that is showing belongs to the day in which it began.
        if (m_pendingAd != null && HasEvent) return;
        // The order matters: a day is settled and reported while its state is still there, and
        // TryRollDay refuses to start another until it has been cleared.
        if (WatchAndWinOfferModel.Settle(State, NowMs)) OnDaySettled();
        if (WatchAndWinOfferModel.CanClear(State)) ClearEvent();
        TryRollDay();
    }

    void OnDaySettled()
    {
        // A finished ladder is reported once its bank is empty, which may be later, from
        // ClaimBankedRewards. An unfinished one is reported as expired now.
        if (State.AllStepsClaimed) TrySettleAllClaimed(State);
        else SaveAndSendExpired();
        Save();
        RaiseChanged();
    }

    void ClearEvent()
    {
        State = WatchAndWinOfferModel.Rolled(State);
        Save();
        RaiseChanged();
    }

    void TryRollDay()
    {
        // An unpaid bank blocks the next day, so rewards from different days don't pile up. Payers
        // get no new day, though one already running goes on.
        if (HasEvent || HasBankedRewards || !IsUnlocked || IsPayer || LiveOpsSessionPhase.IsInitial) return;
        // The window must come after the last day's start, which keeps one window from giving a
        // second ladder.
        if (CurrentWindow is not { Active: true } window || !window.IsAfter(State.LastStartMs) || !WatchAndWinOfferConfig.HasRunnableLadder) return;
        // The id comes from the window's start, so a window starting at 1000 gives wwo_1000. The
        // steps are handed to the state, and Steps reads them from there while the day runs.
        State = WatchAndWinOfferModel.Roll($"wwo_{window.StartMs}", window.StartMs, window.EndMs, WatchAndWinOfferConfig.GetSteps(),
            State, WatchAndWinOfferConfig.ConfigVersion, NowMs);
        SaveAndSendStarted(migrated: false);
        RaiseChanged();
    }
}
