using Core.Analytics.LiveOps;
using Core.Economy;
using Core.Events.UI;
using Core.Shop.Data;
using DorvoBrumo.Ads;
using DorvoBrumo.IAP;

namespace Core.LiveOps.DailyTask;

/// <summary>
/// The Lifeguard's List: a week of tasks, of which each day opens some. Tasks pay lightning, and lightning reaches milestones.
/// A week starts by itself, is settled when its time is up, and makes room for the next once its result has been seen.
/// </summary>
public sealed partial class DailyTaskService()
    : PresentedRoundService<DailyTaskService, DailyTaskState>(Key, StateKey, LogTag)
{
    public const string Key = "daily_task";
    public const string LogTag = "[DailyTask]", StateKey = "daily_task_state", RotationCursorKey = "daily_task_week_cursor";

    bool m_lateCreated;

    public override LiveOpsButtonId ButtonId => new("DailyTask", LiveOpsButtonGroup.IndividualEvent, 11);

    public override IEnumerable<string> SyncedKeys => [.. base.SyncedKeys, RotationCursorKey];

    public override bool IsFeatureEnabled => DailyTaskFeature.Enabled;

    public override int UnlockLevel => DailyTaskConfig.Settings.UnlockLevel;

    public override bool IsTeaserCandidate => IsFeatureEnabled && !IsUnlocked;

    /// <summary>While the tasks are switched off, a week on record waits unseen.</summary>
    public override bool HasEvent => IsFeatureEnabled && base.HasEvent;

    /// <summary>A settled week stays ended, even if the clock is set back.</summary>
    public override long RemainingMs => State.Settled ? 0 : base.RemainingMs;

    public bool IsAcceptingProgress => IsRunning && State.IntroShown;

    public bool Joined => State.Joined;

    public bool IsIaaSegment => State.IsIaaSegment;

    public int ContentVersion => State.HasEvent ? State.ContentVersion : -1;

    public DailyTaskTheme CurrentTheme => State.HasEvent ? State.Theme : DailyTaskSettings.ThemeOf(NextWeek);

    static bool IsPayer => IAPService.Instance.HasEverPurchased;

    static int RotationCursor => Math.Max(0, Config.Get(RotationCursorKey, 0));

    static int NextSlot => RotationCursor % DailyTaskConfig.Settings.Weeks.Count;

    static DailyTaskWeekDto? NextWeek => DailyTaskConfig.Settings.Weeks[NextSlot];

    bool IsRunning => HasActiveEvent && IsUnlocked;

    public override void OnCreate()
    {
        DailyTaskConfig.LocalDocumentSource = () => LocalDocument;
        base.OnCreate();
        EventManager.AddListener<LevelPlayPopupActionButtonClickedEvent>(this);
    }

    public override void OnLateCreate()
    {
        AppLovinMaxService.Instance.RewardedWatched += _ => CountAtOnce(DailyTaskCounters.RewardedAdWatched);
        IAPService.Instance.FreshPurchased += _ => CountAtOnce(DailyTaskCounters.PurchaseMade);
        EconomyService.Instance.RegisterApplier(GameResourceType.Lightning, this);
        m_lateCreated = true;
        base.OnLateCreate();

        void CountAtOnce(string counter) => AddCounter(counter, 1, AnnouncementSource.ProgressInstant);
    }

    public override double CalculatePriorityScore() =>
        LiveOpsButtonPriority.Score(State.HasEvent ? State.EndMs - State.StartMs : DailyTaskConfig.DurationMs);

    /// <summary>Joining matters to analytics only.</summary>
    public void OnLevelWon(int completedLevel)
    {
        Tick();
        if (!IsRunning || Joined || !DailyTaskConfig.Settings.AutoJoin) return;
        State.Joined = true;
        Save();
        LiveOpsAnalytics.Joined(Context, "auto", LiveOpsParams.Create().Add("completed_level", completedLevel));
    }

    public void StartNextEvent()
    {
        if (!IsFeatureEnabled) return;
        CollectLightningRewards();
        State.ResultsFlowInProgress = false;
        if (State.Settled) ClearEvent();
        else SaveAndNotify();
    }

    public void DebugResetEvent() => ClearEvent();

    protected override void TickLifecycle()
    {
        if (!m_lateCreated || !IsUnlocked) return;
        NotifyStageChangeIfNeeded();
        TickLoginDay();
        if (IsEnded && !State.Settled) SettleEvent();
        if (State.HasEvent || !DailyTaskConfig.Settings.AutoStart) return;
        if (!LiveOpsSessionPhase.HoldsWindowStart(nameof(DailyTaskService))) StartNewEvent();
    }

    void StartNewEvent()
    {
        var (now, slot, week) = (NowMs, NextSlot, NextWeek);
        bool isIaa = !IsPayer && SegmentationService.Instance.UserCampaignType == "iaa";
        State = new DailyTaskState
        {
            EventId = $"dt_{now}",
            StartMs = now,
            EndMs = now + DailyTaskConfig.DurationMs,
            ConfigVersion = m_currentConfigVersion,
            FromWeeklyRotation = true,
            WeeklyRotationSlot = slot,
            Theme = DailyTaskSettings.ThemeOf(week),
            StagesSnapshot = DailyTaskSettings.BuildStages(week, isIaa),
            LightningThresholdsSnapshot = DailyTaskSettings.BuildThresholds(week),
            LightningBarMaxSnapshot = DailyTaskSettings.LightningBarMaxOf(week),
            ContentVersion = DailyTaskConfig.Settings.ContentVersion,
            Counters = { [DailyTaskCounters.DailyLogin] = 1 },
            LastLoginDay = Today,
            LastLoginMs = now,
            UnlockAnimShownStage = -1,
            AnalyticsStartSent = true,
            IsIaaSegment = isIaa,
        };
        ClearTransientState();
        var done = MarkClaimableTasksAnnounced();
        using (GlobalSave.BeginStep())
        {
            Config.Set(RotationCursorKey, RotationCursor + 1, ConfigFlags.Synced);
            Save();
        }

        ReportStart(migrated: false);
        foreach (var (stage, task) in done) ReportReached(stage, task);
        RaiseChanged();
    }

    void SettleEvent()
    {
        ClearPendingCompletions();
        int claimedByHand = State.ClaimedTasks.Count;
        List<DailyTaskRewards.Payout> payouts = [.. AllTasks.Select(entry => Claim(entry.Stage, entry.Task, PaymentMethod.Auto))];
        State.Settled = true;
        Save();
        ReportCompleted(State.ClaimedTasks.Count - claimedByHand, payouts);
        RaiseChanged();
    }

    /// <summary>The next week starts at once if it may.</summary>
    void ClearEvent()
    {
        State = new DailyTaskState();
        SaveTickAndNotify();
    }

    void MoveWeek(long startMs, long endMs)
    {
        (State.StartMs, State.EndMs) = (startMs, endMs);
        SaveTickAndNotify();
    }
}
