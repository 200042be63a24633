using System.Globalization;
using Core.Analytics;
using Core.Economy;
using Core.Events;
using Core.Gameplay;
using Core.Shop.Data;
using DorvoBrumo.Ads;
using DorvoBrumo.IAP;
using Engine.Drawing;
using Engine.Loop;

namespace Core.LiveOps.DailyTask;

/// <summary>
/// The Lifeguard's List: a week of tasks, of which each day opens some. Tasks pay lightning, and lightning reaches milestones.
/// A week starts by itself, is settled when its time is up, and makes room for the next once its result has been seen.
/// </summary>
public sealed class DailyTaskService : PresentedRoundService<DailyTaskService, DailyTaskState>,
    IResourceApplier, IBalanceSource, IEventHandler<LevelPlayPopupActionButtonClickedEvent>, IEventHandler<RewardsClaimedEvent>
{
    public const string Key = "daily_task";
    public const string LogTag = "[DailyTask]", StateKey = "daily_task_state", RotationCursorKey = "daily_task_week_cursor";

    [Authored] List<DailyTaskRewardConfig> m_weeklyRotation = [];
    [Authored] List<DailyTaskRewardConfig> m_rewardConfigs = [];
    [Authored] int m_currentConfigVersion;

    /// <summary>
    /// Stages that last for days open with the player's own day, so that an evening of play brings new jobs even if it is earlier than
    /// the one on which the week began.
    /// </summary>
    [Authored] bool m_stagesOpenByDay;

    readonly DailyTaskBanners m_banners = new();
    readonly DailyTaskLevelCounts m_levelCounts;
    readonly DailyTaskReports m_reports;

    bool m_lateCreated;
    int m_lastNotifiedStage = -1, m_stageChangeAutoShowStage = -1;
    (DateOnly Date, string Text) m_today = (default, "");

    public DailyTaskService() : base(Key, StateKey, LogTag)
    {
        m_levelCounts = new DailyTaskLevelCounts(this);
        m_reports = new DailyTaskReports(this);
    }

    public override LiveOpsButtonId ButtonId => new("DailyTask", LiveOpsButtonGroup.IndividualEvent, 11);

    protected override bool IsSwitchedOn => DailyTaskFeature.Enabled;

    public override int UnlockLevel => DailyTaskConfig.Settings.UnlockLevel;

    public override bool IsTeaserCandidate => IsSwitchedOn && !IsUnlocked;

    /// <summary>While the tasks are switched off, a week on record waits unseen.</summary>
    public override bool HasEvent => IsFeatureEnabled && base.HasEvent;

    public bool IsAcceptingProgress => IsRunning && State.IntroShown;

    public override bool HasEmptyResult => HasUnseenResults && State.EndedEmpty;

    public bool Joined => State.Joined;

    public bool IsIaaSegment => State.IsIaaSegment;

    public int ContentVersion => State.HasEvent ? State.ContentVersion : -1;

    public DailyTaskTheme CurrentTheme => State.HasEvent ? State.Theme : DailyTaskSettings.ThemeOf(NextWeek);

    public IReadOnlyList<DailyTaskStage> Stages => State.StagesSnapshot;

    public int StageCount => Stages.Count;

    /// <summary>Stages open at equal shares of the week.</summary>
    public long StageDurationMs => StageCount > 0 ? Math.Max(0, EndMs - StartMs) / StageCount : 0;

    public int CurrentStageIndex => StageDurationMs > 0 && !State.Settled
        ? (int)Math.Clamp((StagesOpenUntilMs - StartMs) / StageDurationMs, 0, StageCount - 1)
        : Math.Max(0, StageCount - 1);

    public bool NeedsStageChangeAutoShow => m_stageChangeAutoShowStage > 0 && IsRunning;

    /// <summary>The stage whose unlock animation hasn't been shown yet, or -1.</summary>
    public int PendingUnlockAnimationStage =>
        IsRunning && State.UnlockAnimShownStage < CurrentStageIndex ? CurrentStageIndex : -1;

    public int Lightnings => State.Lightnings;

    /// <summary>The end of the bar; the lightning count itself can exceed it.</summary>
    public int LightningBarMax => State.HasEvent ? State.LightningBarMaxSnapshot : DailyTaskSettings.LightningBarMaxOf(NextWeek);

    public bool HasPendingLightningRewards => HasEvent && State.ToBeCollectedLightningThresholds.Count > 0;

    public int ClaimableTaskCount
    {
        get
        {
            int count = 0;
            for (int stage = 0; stage < StageCount; stage++) count += CountClaimableInStage(stage);
            return count;
        }
    }

    /// <inheritdoc cref="DailyTaskBanners.Pending"/>
    public IReadOnlyList<DailyTaskCompletion> PendingCompletions => m_banners.Pending;

    public List<Sprite> ThresholdIconPalette => Tables.ThresholdIconPalette;

    public DailyTaskBundleDto LocalDocument => Tables.LocalDocument;

    static bool IsPayer => IAPService.Instance.History.HasEverPurchased;

    static int RotationCursor => Math.Max(0, Config.Get(RotationCursorKey, 0));

    static int NextSlot => RotationCursor % DailyTaskConfig.Settings.Weeks.Count;

    static DailyTaskWeekDto? NextWeek => DailyTaskConfig.Settings.Weeks[NextSlot];

    bool IsRunning => HasActiveEvent && IsUnlocked;

    bool OpensByDay => m_stagesOpenByDay && StageDurationMs >= TimeSpan.MillisecondsPerDay;

    /// <summary>Whatever stage begins by then is open.</summary>
    long StagesOpenUntilMs => OpensByDay ? FixedPeriodSchedule.LocalDays.Resolve(NowMs).EndMs - 1 : NowMs;

    DailyTaskTables Tables => field ??= new DailyTaskTables(m_weeklyRotation, m_rewardConfigs, m_currentConfigVersion);

    /// <summary>By the player's calendar. Read every frame, so the string is built only once a day.</summary>
    string Today
    {
        get
        {
            var date = DateOnly.FromDateTime(Time.LocalNow.Date);
            if (date != m_today.Date) m_today = (date, date.ToString("yyyy-MM-dd", CultureInfo.InvariantCulture));
            return m_today.Text;
        }
    }

    public static AnnouncementSource AllowedSourcesOf(DailyTaskCounterKind kind) => DailyTaskBanners.AllowedSourcesOf(kind);

    public static bool IsSourceAllowed(DailyTaskCounterKind kind, AnnouncementSource source) =>
        DailyTaskBanners.IsSourceAllowed(kind, source);

    public override void OnCreate()
    {
        DailyTaskConfig.LocalDocumentSource = () => LocalDocument;
        LevelListeners.Add(m_levelCounts);
        base.OnCreate();
        EventManager.AddListener<LevelPlayPopupActionButtonClickedEvent>(this);
        EventManager.AddListener<RewardsClaimedEvent>(this);
    }

    public override void OnLateCreate()
    {
        AppLovinMaxService.Instance.RewardedWatched += _ => CountAtOnce(DailyTaskCounters.RewardedAdWatched);
        IAPService.Instance.FreshPurchased += _ => CountAtOnce(DailyTaskCounters.PurchaseMade);
        EconomyService.Instance.Given += (reward, transaction) => CountCoins("coin_collected", reward, transaction.Announcement);
        EconomyService.Instance.Taken += (price, _) => CountCoins("coin_spent", price, AnnouncementSource.ProgressInstant);
        EconomyService.Instance.RegisterApplier(GameResourceType.Lightning, this);
        m_lateCreated = true;
        base.OnLateCreate();

        void CountAtOnce(string counter) => AddCounter(counter, 1, AnnouncementSource.ProgressInstant);

        void CountCoins(string counter, Reward coins, AnnouncementSource announcement)
        {
            if (coins.Type == GameResourceType.Coin) AddCounter(counter, int.CreateSaturating(coins.Amount), announcement);
        }
    }

    public override double CalculatePriorityScore() => ScoreByLength(DailyTaskConfig.DurationMs);

    /// <summary>Joining matters to analytics only.</summary>
    public void OnLevelWon(int completedLevel)
    {
        Tick();
        if (!IsRunning || Joined || !DailyTaskConfig.Settings.AutoJoin) return;
        State.Joined = true;
        Save();
        m_reports.Joined(completedLevel);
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

    public long StageOpensAtMs(int index) =>
        StartMs + index * StageDurationMs is var ms && OpensByDay ? FixedPeriodSchedule.LocalDays.Resolve(ms).StartMs : ms;

    public bool IsStageUnlocked(int index) => index >= 0 && index < StageCount && index <= CurrentStageIndex;

    /// <returns>-1 for an id that no task has.</returns>
    public int FindStageIndex(string taskId) =>
        State.StagesSnapshot.FindIndex(stage => stage.Tasks.Exists(task => task.Id == taskId));

    public void ArmStageChangeAutoShow(int stage) => m_stageChangeAutoShowStage = stage > 0 ? stage : -1;

    public void MarkStageChangeAutoShowShown() => m_stageChangeAutoShowStage = -1;

    public void MarkUnlockAnimationShown()
    {
        if (!HasEvent || State.UnlockAnimShownStage >= CurrentStageIndex) return;
        State.UnlockAnimShownStage = CurrentStageIndex;
        Save();
    }

    public int GetCounter(string? key) => State.GetCounter(key);

    public void AddCounter(string? key, int amount, AnnouncementSource announcement)
    {
        if (string.IsNullOrEmpty(key) || amount < 1 || !IsAcceptingProgress) return;
        Count([new(key, amount)]);
        if (announcement == AnnouncementSource.ProgressInstant) AnnounceNewCompletions(announcement);
    }

    /// <summary>Counts once the level is won.</summary>
    public void AddInLevelCounter(string? key, int amount)
    {
        if (!string.IsNullOrEmpty(key) && amount > 0 && IsAcceptingProgress) m_levelCounts.Add(key, amount);
    }

    public void CommitInLevelCounters()
    {
        var gathered = m_levelCounts.Take();
        if (gathered.Length > 0 && IsAcceptingProgress) Count(gathered);
    }

    public void DiscardInLevelCounters() => m_levelCounts.Discard();

    public void AnnounceNewCompletions(AnnouncementSource source)
    {
        if (m_banners.IsShowing) return;
        if (source == AnnouncementSource.None)
            Log.Warning("[DailyTaskService] AnnounceNewCompletions(AnnouncementSource.None) — name the source that fired.");
        if (!IsRunning) ClearPendingCompletions();
        if (!IsAcceptingProgress) return;

        var done = State.MarkAnnounced(State.ListTasks());
        if (done.Count > 0) Save();
        foreach (var (stage, task) in done) m_reports.TaskReached(stage, task);
        if (UIController.Instance != null && UIController.Instance.DailyTaskUI.IsShown) return;

        m_banners.Add(done.Where(entry => IsStageUnlocked(entry.Stage)), GetCounter);
        m_banners.ShowPending(source);
    }

    public void ClearPendingCompletions() => m_banners.ClearPending();

    /// <summary>Banners that wait their turn don't follow the player into a level.</summary>
    public void OnEventReceived(ref LevelPlayPopupActionButtonClickedEvent evt) => m_banners.ClearQueued();

    public void OnEventReceived(ref RewardsClaimedEvent evt) => AnnounceNewCompletions(AnnouncementSource.ResultClaim);

    BalanceSnapshot IBalanceSource.AddTo(BalanceSnapshot balances) => balances with { UserLightning = Lightnings };

    public bool IsTaskClaimed(string taskId) => State.ClaimedTasks.Contains(taskId);

    public bool IsTaskClaimable(DailyTaskDefinition task) =>
        IsFeatureEnabled && State.IsOwed(task) && IsStageUnlocked(FindStageIndex(task.Id));

    public int CountClaimableInStage(int stage)
    {
        if (!IsFeatureEnabled || !IsStageUnlocked(stage)) return 0;
        int count = 0;
        foreach (var task in Stages[stage].Tasks) count += State.IsOwed(task) ? 1 : 0;
        return count;
    }

    public DailyTaskRewards.Payout ClaimTask(string taskId)
    {
        var (stage, task) = State.ListTasks().FirstOrDefault(entry => entry.Task.Id == taskId);
        return HasEvent ? Claim(stage, task, PaymentMethod.Free) : default;
    }

    public ApplyResult Apply(GameResourceType type, long delta, EconomyTransaction transaction)
    {
        if (type != GameResourceType.Lightning || delta < 1 || !State.HasEvent) return ApplyResult.None("unregistered");
        int credit = (int)Math.Min(delta, (long)int.MaxValue - Lightnings);
        State.Lightnings += credit;
        foreach (var (index, threshold) in State.PassMilestones()) m_reports.MilestoneReached(index, threshold);
        Save();
        return credit == delta ? ApplyResult.Full(delta) : new ApplyResult(credit, "clamped");
    }

    public List<LightningThresholdReward> GetLightningThresholds()
    {
        var milestones = State.HasSnapshot ? State.LightningThresholdsSnapshot : DailyTaskSettings.BuildThresholds(NextWeek);
        return
        [
            .. milestones.Where(static milestone => milestone.Threshold > 0)
                .Select((milestone, ordinal) => new LightningThresholdReward
                {
                    Threshold = milestone.Threshold,
                    Icon = Tables.ResolveThresholdIcon(State, NextSlot, milestone, ordinal),
                    Rewards = [.. milestone.Rewards ?? []],
                }),
        ];
    }

    public List<LightningThresholdReward> GetToBeCollectedLightningRewards() =>
    [
        .. GetLightningThresholds().DistinctBy(static milestone => milestone.Threshold)
            .Where(milestone => State.ToBeCollectedLightningThresholds.Contains(milestone.Threshold))
            .OrderBy(static milestone => milestone.Threshold),
    ];

    public void CollectLightningRewards()
    {
        if (!HasPendingLightningRewards) return;
        foreach (int threshold in State.ToBeCollectedLightningThresholds.ToArray()) CollectMilestone(threshold);
        RaiseChanged();
    }

    public void SetNextOpenReason(string reason) => m_reports.NextOpenReason = reason;

    public void NotifyScreenOpened(OpenCause cause) => m_reports.ScreenOpened(cause);

    public void NotifyScreenClosed(bool animationFinished) => m_reports.ScreenClosed(animationFinished);

    public void NotifyTutorialOpened() => m_reports.TutorialOpened();

    /// <summary>Call it while the milestones are still to be paid.</summary>
    public void NotifyResultsOpened() => m_reports.ResultsOpened();

    public void NotifyResultsClosed() => m_reports.ResultsClosed();

    /// <summary>Never lowers a counter.</summary>
    public void DebugSetCounter(string key, int value) =>
        AddCounter(key, value - GetCounter(key), AnnouncementSource.ProgressInstant);

    public void DebugAddLoginDay()
    {
        State.LastLoginDay = null;
        TickLoginDay();
    }

    /// <summary>Moves the week so that this stage has been open for a second.</summary>
    public void DebugJumpToStage(int stageIndex)
    {
        if (!HasActiveEvent || StageDurationMs <= 0) return;
        long start = NowMs - Math.Clamp(stageIndex, 0, StageCount - 1) * StageDurationMs - TimeSpan.MillisecondsPerSecond;
        State.EndMs = start + EndMs - StartMs;
        State.StartMs = start;
        SaveTickAndNotify();
        AnnounceNewCompletions(AnnouncementSource.ProgressInstant);
    }

    protected override void OnStateLoaded()
    {
        ClearTransientState();
        if (!State.HasEvent) return;

        bool isChanged = Tables.Complete(State) | BackfillAnnouncedTasks() | BackfillGrantIds();
        if (isChanged) Save();
    }

    protected override void ReportStarted(bool isMigrated) => m_reports.Started(isMigrated);

    protected override int DismissEmptyResult()
    {
        int done = State.ClaimedTasks.Count;
        StartNextEvent();
        return done;
    }

    protected override int CountOwed() => ClaimableTaskCount + State.ToBeCollectedLightningThresholds.Count;

    protected override void TickLifecycle()
    {
        if (!m_lateCreated || !IsUnlocked) return;
        NotifyStageChangeIfNeeded();
        TickLoginDay();
        if (IsEnded && !State.Settled) SettleEvent();
    }

    protected override void BeginDueRound()
    {
        if (m_lateCreated && !State.HasEvent && DailyTaskConfig.Settings.AutoStart) StartNewEvent();
    }

    protected override void SettleWhileOff()
    {
        if (!m_lateCreated) return;
        foreach (var (stage, task) in State.ListTasks()) Claim(stage, task, PaymentMethod.Auto);
        CollectLightningRewards();
    }

    void NotifyStageChangeIfNeeded()
    {
        int stage = CurrentStageIndex;
        if (!State.HasEvent || State.Settled || stage == m_lastNotifiedStage) return;
        if (m_lastNotifiedStage >= 0) ArmStageChangeAutoShow(stage);
        m_lastNotifiedStage = stage;
        RaiseChanged();
    }

    void TickLoginDay()
    {
        if (!HasActiveEvent || State.LastLoginDay == Today) return;
        State.LastLoginDay = Today;
        Count([new(DailyTaskCounters.DailyLogin, 1)]);
        ArmStageChangeAutoShow(CurrentStageIndex);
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
            UnlockAnimShownStage = -1,
            IsIaaSegment = isIaa,
        };
        ClearTransientState();
        var done = MarkClaimableTasksAnnounced();
        Config.Set(RotationCursorKey, RotationCursor + 1, ConfigFlags.Synced);
        Begin(State);
        foreach (var (stage, task) in done) m_reports.TaskReached(stage, task);
    }

    void SettleEvent()
    {
        ClearPendingCompletions();
        int claimedByHand = State.ClaimedTasks.Count;
        List<DailyTaskRewards.Payout> payouts =
            [.. State.ListTasks().Select(entry => Claim(entry.Stage, entry.Task, PaymentMethod.Auto))];
        State.Settled = true;
        State.EndedEmpty = State.ClaimedTasks.Count == claimedByHand && State.ToBeCollectedLightningThresholds.Count == 0;
        Save();
        m_reports.Completed(State.ClaimedTasks.Count - claimedByHand, payouts);
        RaiseChanged();
    }

    /// <summary>The next week starts at once if it may.</summary>
    void ClearEvent()
    {
        State = new DailyTaskState();
        SaveTickAndNotify();
    }

    /// <summary>Drops what isn't saved after the saved state was replaced.</summary>
    void ClearTransientState()
    {
        (m_lastNotifiedStage, m_stageChangeAutoShowStage) = (-1, -1);
        m_banners.Reset();
    }

    List<(int Stage, DailyTaskDefinition Task)> MarkClaimableTasksAnnounced() =>
        State.MarkAnnounced(State.ListTasks().Where(entry => IsStageUnlocked(entry.Stage)));

    bool BackfillAnnouncedTasks()
    {
        int count = State.AnnouncedTasks == null ? MarkClaimableTasksAnnounced().Count : 0;
        if (count > 0)
            Log.Message(
                $"{LogTag} Back-filled {count} already-claimable task(s) as announced (state predates the completion ledger).");
        return count > 0;
    }

    bool BackfillGrantIds()
    {
        int before = State.TaskGrantIds.Count + State.ThresholdGrantIds.Count;
        foreach (var (_, task) in State.ListTasks().Where(entry => State.IsOwed(entry.Task))) State.GrantIdOfTask(task.Id);
        foreach (int threshold in State.ToBeCollectedLightningThresholds) State.GrantIdOfMilestone(threshold);
        return State.TaskGrantIds.Count + State.ThresholdGrantIds.Count > before;
    }

    void Count(KeyValuePair<string, int>[] amounts)
    {
        foreach (var (key, amount) in amounts)
        {
            int before = GetCounter(key), after = DailyTaskCounters.Sum(before, amount);
            m_banners.NoteRise(key, before, FindCrossedTargets(key, before, after));
            State.Counters[key] = after;
        }

        Save();
        foreach (var (key, amount) in amounts) m_reports.Progressed(key, amount);
        RaiseChanged();
    }

    int[] FindCrossedTargets(string counter, int before, int after) =>
    [
        .. from entry in State.ListTasks()
           where entry.Task.Counter == counter && before < entry.Task.Target && entry.Task.Target <= after
           where IsStageUnlocked(entry.Stage) && !IsTaskClaimed(entry.Task.Id)
           orderby entry.Task.Target
           select entry.Task.Target,
    ];

    DailyTaskRewards.Payout Claim(int stage, DailyTaskDefinition task, PaymentMethod payment)
    {
        if (!State.IsOwed(task) || !IsStageUnlocked(stage)) return default;
        string grantId = State.GrantIdOfTask(task.Id);
        State.ClaimedTasks.Add(task.Id);
        Save();
        var payout = DailyTaskRewards.Grant(task.Rewards, Transaction(payment, task.Id, grantId), creditLightning: true);
        m_reports.TaskClaimed(stage, task, grantId, isAutoClaim: payment == PaymentMethod.Auto);
        RaiseChanged();
        return payout;
    }

    void CollectMilestone(int threshold)
    {
        string grantId = State.GrantIdOfMilestone(threshold);
        if (!State.CollectedLightningThresholds.Contains(threshold)) State.CollectedLightningThresholds.Add(threshold);
        State.ToBeCollectedLightningThresholds.Remove(threshold);
        Save();
        int index = State.LightningThresholdsSnapshot.FindIndex(milestone => milestone.Threshold == threshold);
        if (index < 0) return;

        var milestone = State.LightningThresholdsSnapshot[index];
        DailyTaskRewards.Grant(milestone.Rewards,
            Transaction(PaymentMethod.Auto, DailyTaskReports.MilestoneId(threshold), grantId), creditLightning: false);
        m_reports.MilestonePaid(index, milestone, grantId);
    }

    EconomyTransaction Transaction(PaymentMethod payment, string sourceId, string grantId) =>
        EconomyTransaction.For(EconomySources.Event(FeatureKey), payment).WithSourceId(sourceId).WithLiveOps(FeatureKey, EventId)
            .WithGrant(grantId).WithAnnouncement(AnnouncementSource.None);
}
