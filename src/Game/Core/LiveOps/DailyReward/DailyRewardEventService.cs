using Core.Economy;
using DorvoBrumo.Retention;

namespace Core.LiveOps.DailyReward;

/// <summary>
/// Washed Ashore: once a day the player turns one of nine cards, and may watch a video to turn a second. A reward is paid when its
/// card is picked, and shown afterwards.
/// </summary>
public sealed partial class DailyRewardEventService()
    : PresentedRoundService<DailyRewardEventService, DailyRewardEventState>(Key, StateKey, LogTag)
{
    public const string Key = "daily_reward";
    public const string LogTag = "[DailyReward]", StateKey = "daily_reward_state";

    const string ScheduledIdPrefix = "drw_";

    /// <summary>Tells a second run in one window, after a tester's reset, from the first.</summary>
    const string ResetMark = "_r";

    static readonly LastWindow s_lastWindow = new("daily_reward_last_completed_id", ScheduledIdPrefix);

    [Authored] DailyRewardsRewardConfig? m_rewardConfig;

    IProgressOfferSchedule? m_schedule;
    string? m_nextRunIdSuffix;
    bool m_screenOpen;

    public override LiveOpsButtonId ButtonId => new("DailyReward", LiveOpsButtonGroup.PinnedOffer, 1);
    public override IEnumerable<string> SyncedKeys => [.. base.SyncedKeys, .. s_lastWindow.SyncedKeys];

    public override bool IsFeatureEnabled => DailyRewardFeature.Enabled;
    public override int UnlockLevel => DailyRewardEventConfig.Settings.UnlockLevel;

    public int ContentVersion => State.HasEvent ? State.ContentVersion : 0;
    public long NextWindowStartMs => Window.NextStartMs;
    public bool IsWaitingForNextStart => !HasActiveEvent && !HasUnseenResults && !CanJoin(Window);

    static long? SessionCount => RetentionAnalyticsService.Instance.SessionCount;

    IProgressOfferSchedule Schedule => m_schedule ??= DailyRewardEventConfig.GetSchedule();
    ProgressOfferWindow Window => Schedule.Resolve(NowMs);

    /// <summary>Time doesn't run out for a player who is looking at the board.</summary>
    bool HasLapsed => IsEnded && !m_screenOpen;

    long RunWindowStartMs => State.WindowStartMs > 0 ? State.WindowStartMs
        : Schedule.Resolve(StartMs) is { Active: true } window && window.EndMs == EndMs ? window.StartMs
        : StartMs;

    public override void OnLateCreate()
    {
        GrantWonReward(isAutoClaim: true);
        GrantBonusReward(isAutoClaim: true);
        base.OnLateCreate();
    }

    public override double CalculatePriorityScore() => State.HasEvent
        ? LiveOpsButtonPriority.Score(RunWindowStartMs, EndMs)
        : LiveOpsButtonPriority.Score(Window.StartMs, Window.EndMs);

    public void SetScreenOpen(bool open) => m_screenOpen = open;

    /// <summary>
    /// Clears a settled run, unless it has something left to show or to offer, and starts the next if that is due.
    /// </summary>
    public void StartNextEvent()
    {
        if (!IsFeatureEnabled) return;
        if (HasUnseenResults)
        {
            if (HasPendingRevealRewards || IsSecondChanceAvailable) return;
            ClearEvent();
            EnsureActiveEvent();
        }
        else if (State.ResultsFlowInProgress)
        {
            State.ResultsFlowInProgress = false;
            Save();
        }

        RaiseChanged();
    }

    public void AcknowledgeResults()
    {
        FinishEvent();
        StartNextEvent();
    }

    public void DebugResetEvent()
    {
        FlushPendingCompletion(debug: true);
        SendCompleted(timeFinished: false, debug: true);
        m_nextRunIdSuffix = ResetMark + NowMs;
        ClearEvent();
        s_lastWindow.Forget();
        m_schedule = null;
        EnsureActiveEvent();
        RaiseChanged();
    }

    protected override void OnStateLoaded()
    {
        (DailyRewardEventConfig.RewardConfig, m_schedule) = (m_rewardConfig, null);
        if (!State.HasEvent) return;
        bool isUnreported = !State.AnalyticsStartSent;
        if (State is { Cards: not null, ContentVersion: > 0, CompletedSent: not null, PendingAdAttemptId: null } && !isUnreported)
            return;

        var legacy = DailyRewardEventConfig.LegacySettings;
        State.Cards ??= DailyRewardEventConfig.CopyCards(legacy.Cards);
        if (State.ContentVersion < 1) State.ContentVersion = legacy.ContentVersion;
        State.CompletedSent ??= State.Settled;
        if (!State.RewardGranted) State.GrantId = OrNewGrantId(State.GrantId);
        (State.PendingAdAttemptId, State.AnalyticsStartSent) = (null, true);
        Save();
        if (isUnreported) SendStart(migrated: true);
    }

    protected override void TickLifecycle()
    {
        FlushPendingCompletion();
        if (HasLapsed && !m_bonusAdPending) SendCompleted(timeFinished: true);
        if (!IsUnlocked) return;
        if (HasLapsed) SettleEvent();
        EnsureActiveEvent();
    }

    static string WindowIdOf(string eventId) =>
        eventId.IndexOf(ResetMark, StringComparison.Ordinal) is > 0 and var mark ? eventId[..mark] : eventId;

    static string OrNewGrantId(string? grantId) => string.IsNullOrEmpty(grantId) ? GrantIds.New() : grantId;

    bool CanJoin(ProgressOfferWindow window)
    {
        var settings = DailyRewardEventConfig.Settings;
        return window.Active && SessionCount >= settings.MinSession && !s_lastWindow.Covers(window)
            && !LiveOpsSessionPhase.HoldsWindowStart(settings.StartsAtAppOpen);
    }

    void EnsureActiveEvent()
    {
        if (!IsUnlocked || State.HasEvent || !DailyRewardEventConfig.Settings.AutoStart) return;
        var window = Window;
        if (CanJoin(window)) StartNewEvent(window);
    }

    void StartNewEvent(ProgressOfferWindow window)
    {
        var cards = DailyRewardEventConfig.CaptureCardSnapshot();
        var pool = new DailyRewardPool(cards);
        int won = pool.PickWeightedIndex(pool.RewardIndices);
        if (won < 0)
        {
            Log.Warning($"{LogTag} no reward could be drawn — neither the daily_reward_config document nor the reward config asset "
                + "has a card with a non-zero weight. The run starts with nothing to pay out.");
        }

        State = new DailyRewardEventState
        {
            EventId = ScheduledIdPrefix + window.StartMs + m_nextRunIdSuffix,
            StartMs = NowMs,
            EndMs = window.EndMs,
            WindowStartMs = window.StartMs,
            Cards = cards,
            ContentVersion = DailyRewardEventConfig.Settings.ContentVersion,
            WonRewardIndex = won,
            GrantId = GrantIds.New(),
            AnalyticsStartSent = true,
            AdPickEligible = DecideAdPickEligibility(),
            CompletedSent = false,
        };
        m_nextRunIdSuffix = null;
        Save();
        SendStart(migrated: false);
        RaiseChanged();
    }

    void SettleEvent()
    {
        if (State.Settled) return;
        State.Settled = true;
        SaveAndNotify();
    }

    void ClearEvent()
    {
        using var step = GlobalSave.BeginStep();
        if (State.HasEvent)
        {
            s_lastWindow.Set(WindowIdOf(EventId), RunWindowStartMs);
            if (IsEnded) SendCompleted(timeFinished: true);
            else if (State.CompletedSent != true) ParkCompletion(State);
        }

        State = new DailyRewardEventState();
        Save();
    }
}
