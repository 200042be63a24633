using System.Text;
using Core.Analytics.LiveOps;
using Core.Economy;
using Core.Gameplay;
using Core.LiveOps.Traps;
using Core.Shop.Data;
using Engine.Maths;

namespace Core.LiveOps.TroubleTrap;

/// <summary>Crab Crossing: within a window, runs of wins in a row whose survivors share a pot.</summary>
public sealed class TroubleTrapEventController()
    : TrapEventController<TroubleTrapEventController, TroubleTrapState>(Key, StateKey, "[TroubleTrap]")
{
    public const string Key = "trouble_trap";
    public const string StateKey = "trouble_trap_state", StartSeenKey = "trouble_trap_start_seen";
    public const string GrandPrizeStepId = "grand_prize";

    /// <summary>A join or a load brings a new plan, so the plan's identity is all that the cache has to compare.</summary>
    (int[]? Plan, int[]? Steps) m_eliminations;

    /// <summary>Opens the event to every player of its level. Without it no new window starts.</summary>
    public static bool DebugKeepOpen { get; set; }

    [Authored] public TroubleTrapConfig Config { get; private set; } = new();

    public override LiveOpsButtonId ButtonId => new("TroubleTrap", LiveOpsButtonGroup.MultiplayerEvent, 15);

    public override string WarningType => "TroubleTrap";

    protected override bool IsSwitchedOn => true;

    public override int UnlockLevel => Config.StartingLevel;

    public override bool IsUnlocked => (DebugKeepOpen || IsTakingPart) && base.IsUnlocked;

    public override string? ClosedBecause =>
        DebugKeepOpen || IsTakingPart ? null : $"Crumbly Castle has taken its place ({nameof(DebugKeepOpen)} opens it)";

    public override bool HasActiveEvent => RemainingMs > 0;

    public override long RemainingMs => HasEvent ? Until(State.EndMs) : 0;

    public override int RequiredWins => Config.RequiredWins;

    public override int LobbySize => Config.LobbySize;

    public string? EventId => State.EventId;

    public override string RoundId => State.EventId ?? "";

    public bool HasEvent => State.HasEvent;

    public bool IsTakingPart => State.IsTakingPart(NowMs);

    public override bool HoldsOtherTraps => IsTakingPart;

    public int CurrentConfigVersion => Config.CurrentConfigVersion;

    public int ActiveConfigVersion => IsJoined ? Config.ResolveConfigVersion(State.ConfigVersion) : CurrentConfigVersion;

    public int GrandPrizeAmount => Config.GetGrandPrizePot(ActiveConfigVersion);

    public bool LastRunLost => State.LastRunLost;

    public long RejoinCooldownRemainingMs => Until(State.RejoinCooldownEndMs);

    public long StartPopupCooldownRemainingMs => Until(State.StartPopupCooldownEndMs);

    /// <summary>The wait after a lost run has outlasted its window, and holds back the next.</summary>
    public bool IsAwaitingLossCooldown => LastRunLost && RejoinCooldownRemainingMs > 0 && !HasActiveEvent;

    public override bool EndsWithLostLevel => IsJoined;

    public override bool IsJoined => HasEvent && State.Joined;

    public override bool IsEliminated => IsJoined && State.Eliminated;

    public override bool IsRunAtStake => IsJoined && !IsResolved;

    public override int CurrentProgress => IsJoined ? State.Progress : 0;

    public override int RewardAmount => TrapPlan.RewardShare(GrandPrizeAmount, WinnersCount);

    public override bool CanJoin => IsUnlocked && !State.Joined && RejoinCooldownRemainingMs == 0 && RemainingMs > Config.JoinCutoffMs;

    public bool IsWon => IsJoined && State.Progress >= RequiredWins;

    public bool IsResolved => IsJoined && (IsWon || State.Eliminated || !HasActiveEvent);

    public int RunCount => State.RunCount;

    public IReadOnlyList<int>? StagePlayerCounts => State.StagePlayerCounts;

    public int FinalWinnerTarget => StagePlayerCounts is [.., var last] ? last : 0;

    public override int WinnersCount => CountWinners(IsWon);

    /// <summary>An outcome waits to be shown or paid.</summary>
    public bool NeedsResolve => IsResolved && !(IsWon ? State.RewardClaimed : State.ResolveSeen);

    public override bool NeedsTimeoutResolve => NeedsResolve && Outcome == RunOutcome.TimedOut;

    public bool NeedsProgressChoreo => IsRunAtStake && LastAnimatedProgress < CurrentProgress;

    public override bool NeedsLevelResolve => NeedsProgressChoreo || (NeedsResolve && Outcome != RunOutcome.TimedOut);

    public bool NeedsStartIntro => CanJoin && StartPopupCooldownRemainingMs == 0 && !IsIntroduced;

    public int LastAnimatedProgress => State.LastAnimatedProgress;

    /// <summary>No new window starts while an outcome is on the screen.</summary>
    public bool IsPresentingOutcome =>
        IsOutcomeFlowRunning || (UIController.Instance != null && UIController.Instance.TroubleTrapUI.IsShown);

    public SceneObject? EventButton { get; private set; }

    public bool StartAnimationPlayed
    {
        get => State.StartAnimationPlayed;
        set
        {
            if (State.StartAnimationPlayed == value) return;
            State.StartAnimationPlayed = value;
            Save();
        }
    }

    internal bool IsOutcomeFlowRunning { get; set; }

    protected override int SettingsVersion => CurrentConfigVersion;

    protected override LiveOpsContext WindowContext => new(FeatureKey, EventId);

    protected override LiveOpsContext AnalyticsContext => string.IsNullOrEmpty(State.RunId) ? WindowContext
        : new(FeatureKey, EventId, State.RunId, LiveOpsVariants.TroubleTrap(State.ConfigVersion), State.RunId);

    protected override bool ScreenWillAnimate => NeedsProgressChoreo || NeedsResolve;

    protected override string? PlanScriptSource => Config.StagePlanScriptSource;

    RunOutcome Outcome => IsWon ? RunOutcome.Won : IsEliminated ? RunOutcome.Lost : RunOutcome.TimedOut;

    int PlayersLeft => GetRemainingPlayers(CurrentProgress);

    int[] EliminationSteps
    {
        get
        {
            int[]? plan = State.StagePlayerCounts;
            if (m_eliminations.Steps == null || m_eliminations.Plan != plan)
                m_eliminations = (plan, TrapLobby.BuildEliminationSteps(EventId, plan, Config.BotCount));
            return m_eliminations.Steps;
        }
    }

    public override double CalculatePriorityScore() =>
        HasEvent ? LiveOpsButtonPriority.Score(State.StartMs, State.EndMs) : LiveOpsButtonPriority.Score(Config.EventDurationMs);

    /// <summary>Also in the middle of a window.</summary>
    public void StartNewEvent()
    {
        SendWindowCompletedIfDue();
        long now = NowMs;
        PendingCollectProgress = null;
        Begin(new TroubleTrapState
        {
            EventId = $"tt_{now}",
            StartMs = now,
            EndMs = now + Config.EventDurationMs,
        });
    }

    public void FinishEventNow()
    {
        if (!HasEvent) return;
        State.EndMs = NowMs;
        SaveAndNotify();
    }

    public void Join()
    {
        if (!CanJoin) return;
        var s = State;
        PendingCollectProgress = null;
        s.Joined = true;
        s.JoinedMs = NowMs;
        s.ConfigVersion = CurrentConfigVersion;
        s.Progress = 0;
        s.LastAnimatedProgress = 0;
        s.LastRunLost = false;
        s.StartAnimationPlayed = false;
        s.RewardClaimed = false;
        s.Eliminated = false;
        s.ResolveSeen = false;
        s.RunEndSent = false;
        s.RunId = $"{EventId}_{s.JoinedMs}";
        s.RunCount++;
        BuildStagePlan(s.StartLevel = Math.Max(1, PlayerLevel));
        Save();
        if (s.RunCount == 1) LiveOpsAnalytics.Joined(AnalyticsContext, "manual", RunParams());
        LiveOpsAnalytics.RunStarted(AnalyticsContext, RunParams().Add("run_number", s.RunCount));
        RaiseChanged();
    }

    public override void OnLevelWon(int completedLevel)
    {
        if (!IsRunAtStake) return;
        PendingCollectProgress ??= State.Progress;
        SetProgress(State.Progress + 1);
        LiveOpsAnalytics.Progress(AnalyticsContext, State.Progress, 1, LevelController.SessionId,
            new LiveOpsParams().Add("players_left", PlayersLeft).Add("completed_level", completedLevel));
        if (IsWon) SendRunWon();
        RaiseChanged();
    }

    public override void OnLevelFailed(FailCause cause)
    {
        if (!IsRunAtStake) return;
        State.Eliminated = true;
        State.RunEndSent = true;
        Save();
        SendRunEnded("lost", new LiveOpsParams().Add("cause", FailCauseName(cause)).Add("players_left", PlayersLeft));
        RaiseChanged();
    }

    /// <summary>Pays a won run and releases it.</summary>
    /// <returns>False if nothing is owed.</returns>
    public bool GrantReward()
    {
        if (!IsWon || State.RewardClaimed) return false;
        Reward[] rewards = [new(GameResourceType.Coin, RewardAmount)];
        if (RewardAmount > 0) Pay(rewards, GrandPrizeStepId, EventId, State.RewardGrantId!);
        State.ResolveSeen = true;
        State.RewardClaimed = true;
        LiveOpsAnalytics.StepCompleted(AnalyticsContext, GrandPrizeStepId, null, "final", isAutoClaim: true, rewards,
            State.RewardGrantId, new LiveOpsParams().Add("winners", WinnersCount));
        ReleaseFromRun(RunOutcome.Won);
        Save();
        RaiseChanged();
        return true;
    }

    /// <summary>Jumps there, without hops on the screen.</summary>
    public void DebugSetProgress(int progress)
    {
        progress = Math.Clamp(progress, 0, RequiredWins);
        if (!IsRunAtStake || progress == State.Progress) return;
        State.LastAnimatedProgress = progress;
        PendingCollectProgress = null;
        SetProgress(progress);
        if (IsWon) SendRunWon();
        RaiseChanged();
    }

    public void DebugAdvanceStep() => DebugSetProgress(CurrentProgress + 1);

    /// <summary>An eliminated player still counts at the stages already passed.</summary>
    public override int GetRemainingPlayers(int progress)
    {
        bool isStanding = IsJoined && (!IsEliminated || CurrentProgress >= progress);
        return HasEvent ? TrapLobby.CountRemainingAt(EliminationSteps, progress, isStanding, LobbySize) : LobbySize;
    }

    public List<TrapEntry> GetStepEntries(int previousProgress, int currentProgress) =>
        TroubleTrapLobby.GetStepEntries(EventId, EliminationSteps, Config, previousProgress, currentProgress,
            IsJoined && !IsEliminated && CurrentProgress >= currentProgress, PlayerProfile.Icon, PlayerProfile.Frame);

    public List<TrapEntry> GetWinnerEntries() =>
        TroubleTrapLobby.GetWinnerEntries(EventId, EliminationSteps, IsWon, PlayerProfile.Icon, PlayerProfile.Frame);

    public void LogStagePlan()
    {
        if (StagePlayerCounts is not { Count: > 0 } plan)
        {
            Log.Message($"[TroubleTrap] No stage plan yet (joined={IsJoined}, event={EventId}).");
            return;
        }

        var text = new StringBuilder($"[TroubleTrap] Stage plan ({State.StagePlanSource}, config v{State.ConfigVersion}) from ")
            .Append($"level {State.StartLevel}, event {EventId}: {TrapPlan.Format(plan)}\n");
        for (int step = 1, before = LobbySize; step <= plan.Count; before = plan[step++ - 1])
            text.Append(
                $"  step {step}: {before} -> {plan[step - 1]} players ({EliminationSteps.AsSpan().Count(step)} bots drown)\n");
        text.Append($"  bot survivors {TrapLobby.CountBotWinners(EliminationSteps)}, player progress {State.Progress}, ");
        Log.Message($"{text}remaining now {PlayersLeft}");
    }

    public override void SuppressStartPopup()
    {
        State.StartPopupCooldownEndMs = NowMs + Config.StartPopupCooldownMs;
        SaveAndNotify();
    }

    public void MarkAnimatedProgress(int progress)
    {
        if (LastAnimatedProgress >= progress) return;
        State.LastAnimatedProgress = Math.Min(progress, RequiredWins);
        SaveAndNotify();
    }

    /// <summary>Releases a lost run; a won one stays until it is paid.</summary>
    public void MarkResolveSeen()
    {
        if (!IsJoined || State.ResolveSeen) return;
        State.ResolveSeen = true;
        if (!IsWon) ReleaseFromRun(Outcome);
        SaveAndNotify();
    }

    /// <summary>The player asks for the outcome that waits.</summary>
    public bool RequestResolvePresentation() =>
        Request<TroubleTrapResolveSequence>() || Request<TroubleTrapMenuResolveSequence>();

    public void AttachEventButton(SceneObject instance)
    {
        if (EventButton != null && EventButton != instance)
            Log.Warning("[TroubleTrap] An event button is already attached — the new instance replaces it.", instance);
        EventButton = instance;
    }

    protected override int DismissEmptyResult()
    {
        int progress = CurrentProgress;
        MarkResolveSeen();
        return progress;
    }

    protected override int CountOwed() => IsWon && NeedsResolve ? 1 : 0;

    protected override void TickLifecycle()
    {
        SettleTimedOutRun();
        SendWindowCompletedIfDue();
    }

    protected override void BeginDueRound()
    {
        if (!HasActiveEvent && !NeedsResolve && !IsPresentingOutcome && !IsAwaitingLossCooldown) StartNewEvent();
    }

    /// <summary>Completes states of older versions, and plans a run anew whose plan no longer fits.</summary>
    protected override void OnStateLoaded()
    {
        PendingCollectProgress = null;
        State.IntroShown |= Foundation.Config.Get(StartSeenKey, "") == EventId;
        if (IsJoined && RepairRun()) Save();
    }

    protected override void ReportStarted(bool isMigrated) => LiveOpsAnalytics.Start(WindowContext, new LiveOpsParams()
        .Add("lobby_size", LobbySize).Add("required_wins", RequiredWins).Add("unlock_level", UnlockLevel)
        .Add("duration_ms", State.EndMs - State.StartMs).AddIfTrue("migrated", isMigrated));

    protected override LiveOpsParams StartPopupParams() => new LiveOpsParams().Add("screen", "start")
        .Add("on_cooldown", RejoinCooldownRemainingMs > 0).Add("grand_prize", GrandPrizeAmount)
        .Add("config_version", ActiveConfigVersion);

    protected override LiveOpsParams ScreenParams() =>
        new LiveOpsParams().Add("progress", CurrentProgress).Add("players_left", PlayersLeft).Add("resolving", NeedsResolve);

    static long Until(long endMs) => endMs > NowMs ? endMs - NowMs : 0;

    bool RepairRun()
    {
        string before = LenientJson.Write(State);
        State.Progress = Math.Max(0, State.Progress);
        if (!TroubleTrapStagePlanner.IsValidPlan(State.StagePlayerCounts, LobbySize, RequiredWins, out _))
            BuildStagePlan(State.StartLevel = Math.Max(1, PlayerLevel - State.Progress));
        if (string.IsNullOrEmpty(State.RunId))
        {
            State.RunId = $"{EventId}_{State.JoinedMs}";
            State.RunCount = Math.Max(1, State.RunCount);
        }

        State.BestProgress = Math.Max(State.BestProgress, State.Progress);
        if (IsWon) MarkRunWon();

        // A run that was paid or seen but never released would block both traps permanently.
        if (IsResolved && !NeedsResolve) ReleaseFromRun(Outcome);
        return LenientJson.Write(State) != before;
    }

    void SetProgress(int progress)
    {
        State.Progress = progress;
        State.BestProgress = Math.Max(State.BestProgress, progress);
        if (IsWon) MarkRunWon();
        Save();
    }

    void MarkRunWon()
    {
        if (string.IsNullOrEmpty(State.RewardGrantId)) State.RewardGrantId = GrantIds.New();
        State.WonThisWindow = true;
        State.RunEndSent = true;
    }

    void ReleaseFromRun(RunOutcome outcome)
    {
        State.LastRunLost = outcome == RunOutcome.Lost;
        State.RejoinCooldownEndMs = outcome switch
        {
            RunOutcome.Won => NowMs + RemainingMs,
            RunOutcome.Lost => NowMs + Config.LostRejoinCooldownMs,
            _ => 0,
        };
        State.Joined = false;
        State.StartAnimationPlayed = false;
        State.Eliminated = false;
        State.LastAnimatedProgress = -1;
        State.Progress = 0;
        PendingCollectProgress = null;
    }

    LiveOpsParams RunParams() => new LiveOpsParams()
        .Add("config_version", State.ConfigVersion).Add("target_winners", FinalWinnerTarget)
        .Add("stage_plan", TrapPlan.Format(StagePlayerCounts)).Add("plan_source", State.StagePlanSource)
        .Add("grand_prize", GrandPrizeAmount).Add("start_level", State.StartLevel);

    void SendRunWon()
    {
        LiveOpsAnalytics.StepReached(AnalyticsContext, GrandPrizeStepId, null, "final", RequiredWins);
        SendRunEnded(
            "won", new LiveOpsParams().Add("winners", WinnersCount).Add("reward", RewardAmount).Add("run_number", RunCount));
    }

    void SettleTimedOutRun()
    {
        if (!IsResolved || Outcome != RunOutcome.TimedOut || State.RunEndSent) return;
        State.RunEndSent = true;
        Save();
        SendRunEnded("expired", new LiveOpsParams().Add("run_number", RunCount));
    }

    void SendWindowCompletedIfDue()
    {
        if (!HasEvent || State.CompletedSent || HasActiveEvent) return;
        State.CompletedSent = true;
        Save();
        bool hasRun = RunCount >= 1, isOwed = State.WonThisWindow && !State.RewardClaimed;
        string outcome = State.WonThisWindow ? "won" : hasRun && (LastRunLost || IsEliminated) ? "lost" : "expired";
        int? best = hasRun ? State.BestProgress : null;
        var window = new LiveOpsParams().Add("run_count", RunCount)
            .Add("config_version", hasRun ? State.ConfigVersion : CurrentConfigVersion)
            .AddNullable("winners", hasRun ? CountWinners(State.WonThisWindow) : null);
        LiveOpsAnalytics.Completed(AnalyticsContext, timeFinished: true, outcome, null, best, best, null,
            isOwed, isOwed ? State.RewardGrantId : null, window);
    }

    int CountWinners(bool playerWon) => Math.Max(1, TrapLobby.CountBotWinners(EliminationSteps) + (playerWon ? 1 : 0));

    void BuildStagePlan(int startLevel)
    {
        int target = Config.RollFinalWinnerCount(Rng.Shared.Value, State.ConfigVersion);
        string[] levelTypes = ResolveLevelTypes(startLevel);
        try
        {
            State.StagePlayerCounts =
                TroubleTrapStagePlanner.CalculateWithScript(PlanScriptSource, levelTypes, target, LobbySize, RequiredWins);
            State.StagePlanSource = "script";
        }
        catch (Exception exception)
        {
            Log.Exception(new InvalidOperationException(
                "[TroubleTrap] The stage-plan script failed; this run uses the fallback curve.", exception));
            State.StagePlayerCounts = TrapPlan.BuildFallbackPlan(LobbySize, RequiredWins, target);
            State.StagePlanSource = "fallback";
        }

        Log.Message($"[TroubleTrap] stage plan ({State.StagePlanSource}, config v{State.ConfigVersion}) for levels "
            + $"{startLevel}-{startLevel + RequiredWins - 1} [{string.Join(',', levelTypes)}], "
            + $"target {target}: {TrapPlan.Format(StagePlayerCounts)}");
    }

    enum RunOutcome { Won, Lost, TimedOut }
}
