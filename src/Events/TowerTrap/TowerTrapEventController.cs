using Core.Analytics;
using Core.Analytics.LiveOps;
using Core.Economy;
using Core.Gameplay;
using Core.LiveOps.Traps;
using Core.Shop.Data;
using Engine.Maths;

namespace Core.LiveOps.TowerTrap;

/// <summary>Crumbly Castle: each day a ladder of stages, each a run of wins in a row whose finishers share a pot.</summary>
public sealed class TowerTrapEventController()
    : TrapEventController<TowerTrapEventController, TowerTrapState>(Key, "tower_trap_state", "[TowerTrap]")
{
    public const string Key = "tower_trap";

    readonly LiveOpsViewReport m_info = new("intro", isTutorial: true);
    (int[]? Plan, int[] Steps) m_drops = (null, []);
    bool m_heldByOtherTrap;

    [Authored] public TowerTrapConfig Config { get; private set; } = new();

    public override LiveOpsButtonId ButtonId => new("TowerTrap", LiveOpsButtonGroup.MultiplayerEvent, 16);

    /// <summary>A joined run is played to its end even if the event is switched off.</summary>
    protected override bool IsSwitchedOn => Config.Enabled || IsJoined;

    public override int UnlockLevel => Config.StartingLevel;

    public override bool IsUnlocked => IsJoined || (base.IsUnlocked && !IsHeldByOtherTrap);

    public override bool IsTeaserCandidate => Config.Enabled && !IsJoined && !IsHeldByOtherTrap && PlayerLevel < UnlockLevel;

    public override bool HasActiveEvent => IsJoined || (HasActiveDay && !IsLadderComplete);

    public override long RemainingMs => State.HasCycle ? Math.Max(0, State.CycleEndMs - Now) : 0;

    public override string RoundId => State.CycleId ?? "";

    public bool HasCycle => State.HasCycle;

    public bool HasActiveDay => State.HasCycle && State.CycleStartMs <= Now && Now < State.CycleEndMs;

    public bool IsNextDayOpen =>
        Config.Enabled && PlayerLevel >= UnlockLevel && !IsHeldByOtherTrap && TowerTrapRules.IsNextDayOpen(State, Today);

    public int StageIndex => State.StageIndex;

    public bool IsLadderComplete => StageIndex >= Config.StageCount;

    /// <summary>A run keeps the length that it was joined with.</summary>
    public override int RequiredWins =>
        IsJoined && State.StepPlayerCounts is { Length: > 0 } plan ? plan.Length : Config.GetRequiredWins(StageIndex);

    public override int LobbySize => Config.LobbySize;

    public int GrandPrizePot => IsJoined && State.RunPot > 0 ? State.RunPot : Config.GetGrandPrizePot(StageIndex);

    /// <summary>The wait after a fall, which the next day lifts.</summary>
    public long RetryCooldownRemainingMs => IsJoined ? 0 : Math.Clamp(State.RetryCooldownEndMs - Now, 0, RemainingMs);

    public override bool CanJoin => IsUnlocked && TowerTrapRules.CanStartRun(State, Now, Config.StageCount);

    public bool NeedsStartIntro => CanJoin && Now >= State.StartPopupCooldownEndMs && !IsIntroduced;

    public override string WarningType => "TowerTrap";

    public string? RunId => State.RunId;

    public override bool IsJoined => State.Joined;

    public override bool IsEliminated => EndsInFall;

    public override int CurrentProgress => Progress;

    public int Progress => IsJoined ? Math.Clamp(State.Progress, 0, RequiredWins) : 0;

    public int ShownProgress => Math.Clamp(State.ShownProgress, 0, Progress);

    public bool FallShown => IsJoined && State.FallShown;

    public override bool IsRunAtStake => TowerTrapRules.IsRunAtStake(State, Now, RequiredWins);

    public TowerTrapRunOutcome? Outcome => TowerTrapRules.OutcomeOf(State, Now, RequiredWins);

    public bool HasPendingWin => Outcome == TowerTrapRunOutcome.Won;

    public bool EndsInFall => Outcome is TowerTrapRunOutcome.Lost or TowerTrapRunOutcome.TimedOut;

    public bool HasOwedHops => ShownProgress < Progress;

    public override bool NeedsLevelResolve => !NeedsTimeoutResolve && (HasOwedHops || Outcome != null);

    /// <summary>Also after a fall that wasn't seen on its own day, as when the program was left in a level.</summary>
    public override bool NeedsTimeoutResolve => EndsInFall && Now >= State.RunEndMs;

    public override int WinnersCount => Math.Max(1, BotWinners + (HasPendingWin ? 1 : 0));

    public override int RewardAmount => TrapPlan.RewardShare(GrandPrizePot, WinnersCount);

    public long DebugClockOffsetMs { get; private set; }

    protected override string? PlanScriptSource => Config.StepPlanScriptSource;

    protected override bool ScreenWillAnimate => HasOwedHops || EndsInFall;

    protected override LiveOpsContext WindowContext => new(FeatureKey, State.CycleId, Variant: Variant(State.DayConfigVersion));

    protected override LiveOpsContext AnalyticsContext => RunId?.StartsWith(State.CycleId + "_", StringComparison.Ordinal) == true
        ? new(FeatureKey, State.CycleId, RunId, Variant(State.RunConfigVersion), RunId) : WindowContext;

    public override string? ClosedBecause => IsHeldByOtherTrap ? "the other trap is being played" : null;

    bool IsHeldByOtherTrap => Array.Exists(Traps, static trap => trap.HoldsOtherTraps);

    ITrapEvent[] Traps => field ??= [.. Services.OfType<ITrapEvent>()];

    long Now => NowMs + DebugClockOffsetMs;

    FixedPeriodSchedule Schedule => field ??= TowerTrapRules.CreateDailySchedule(Config.DailyResetHourUtc);

    ProgressOfferWindow Today => Schedule.Resolve(Now);

    int BotWinners => TrapLobby.CountBotWinners(DropSteps);

    TrapEntry Player => new(true, PlayerProfile.Icon, PlayerProfile.Frame, EndsInFall ? Progress + 1 : TrapLobby.Never);

    int[] DropSteps => m_drops.Plan == State.StepPlayerCounts ? m_drops.Steps
        : (m_drops = (State.StepPlayerCounts, TrapLobby.BuildEliminationSteps(RunId, State.StepPlayerCounts, LobbySize - 1))).Steps;

    string StepId => $"stage_{StageIndex + 1}";

    string StepType => StageIndex < Config.StageCount - 1 ? "step" : "final";

    public override double CalculatePriorityScore() => LiveOpsButtonPriority.Score(TimeSpan.MillisecondsPerDay);

    public override void SuppressStartPopup()
    {
        State.StartPopupCooldownEndMs = Now + Config.StartPopupCooldownMs;
        Save();
    }

    /// <summary>The player asks for the outcome that waits.</summary>
    public bool RequestResolvePresentation() =>
        Request<TowerTrapResolveSequence>() || Request<TowerTrapMenuResolveSequence>();

    public override int GetRemainingPlayers(int progress) => State.StepPlayerCounts == null ? LobbySize
        : TrapLobby.CountRemainingAt(DropSteps, progress, IsJoined && Player.IsAliveAt(progress), LobbySize);

    /// <summary>The player, then the bots in the order of their crowd.</summary>
    public IEnumerable<TrapEntry> GetStationCrowd(int station) => TrapLobby.CrowdOrder(RunId, DropSteps.Length)
        .Select(bot => TrapLobby.MakeBotEntry(RunId, bot, DropSteps)).Prepend(Player)
        .Where(entry => station < entry.EliminationStep);

    /// <summary>Who stands on each spot of each station; spot 0 is the player's.</summary>
    public TrapEntry?[][] GetStationSpots(int botSlots, TowerTrapCrowdSettings crowd)
    {
        int[] drops = TowerTrapLobby.BuildVisibleDrops(RunId, State.StepLevelTypes ?? [], crowd);
        int[][] stations =
            TowerTrapLobby.BuildStationSlots(RunId, DropSteps, RequiredWins, drops, botSlots, crowd.NoRefillStations);
        return [.. stations.Select(Spots)];

        TrapEntry?[] Spots(int[] slots, int station) => !IsJoined ? new TrapEntry?[botSlots + 1] :
        [
            station < Player.EliminationStep ? Player : null,
            .. slots.Select(bot => bot < 0 ? (TrapEntry?)null : TrapLobby.MakeBotEntry(RunId, bot, DropSteps)),
        ];
    }

    public bool Join(JoinSource source)
    {
        if (!IsUnlocked || !TowerTrapRules.StartRun(State, Now, Config.StageCount)) return false;
        BuildStepPlan();
        State.RunPot = Config.GetGrandPrizePot(StageIndex);
        State.RunConfigVersion = TowerTrapConfig.ConfigVersion;
        PendingCollectProgress = null;
        Save();
        SendJoin(source);
        RaiseChanged();
        return true;
    }

    public override void OnLevelWon(int completedLevel)
    {
        if (!IsRunAtStake) return;
        PendingCollectProgress ??= State.Progress;
        State.Progress++;
        if (HasPendingWin)
        {
            State.RewardGrantId = GrantIds.New();
            State.RunEndSent = true;
        }

        Save();
        SendWin(completedLevel);
        RaiseChanged();
    }

    public override void OnLevelFailed(FailCause cause)
    {
        if (!IsRunAtStake) return;
        State.Eliminated = true;
        State.RunEndSent = true;
        Save();
        SendRunEnded("lost", StageParams().Add("cause", FailCauseName(cause)).Add("players_left", GetRemainingPlayers(Progress)));
        RaiseChanged();
    }

    /// <summary>All wins so far count as shown on the tower.</summary>
    public void MarkShownProgress()
    {
        if (!HasOwedHops) return;
        State.ShownProgress = Progress;
        Save();
    }

    public void MarkFallShown()
    {
        State.FallShown = IsJoined;
        Save();
    }

    /// <summary>Ends a decided run, and pays a win.</summary>
    public bool SettleRun()
    {
        if (Outcome is not { } outcome) return false;
        if (HasPendingWin && RewardAmount > 0) GrantReward();
        TowerTrapRules.SettleRun(State, outcome, Now, Config.LostRetryCooldownMs);
        Save();
        TickAndNotify();
        return true;
    }

    public void DebugEndDayNow()
    {
        DebugClockOffsetMs += RemainingMs;
        TickAndNotify();
    }

    public void DebugReset()
    {
        if (State.HasCycle) SendDayEnd(isDebug: true);
        State = new TowerTrapState();
        DebugClockOffsetMs = 0;
        PendingCollectProgress = null;
        SaveTickAndNotify();
    }

    public void DebugLogState() =>
        Log.Message($"[TowerTrap] unlocked {IsUnlocked} (level {PlayerLevel}), day {State.CycleId} "
        + $"({RemainingMs / 60_000} min left, debug clock +{DebugClockOffsetMs / 60_000} min), "
        + $"stage {StageIndex + 1}/{Config.StageCount}, joined {IsJoined}, "
        + $"progress {Progress}/{RequiredWins}, eliminated {State.Eliminated}, outcome {Outcome?.ToString() ?? "none"}, "
        + $"retry in {RetryCooldownRemainingMs / 1000}s, plan [{TrapPlan.Format(State.StepPlayerCounts)}], "
        + $"players left {GetRemainingPlayers(Progress)}, finishers {WinnersCount}, reward {RewardAmount}");

    public void NotifyInfoOpened() => m_info.Opened(
        AnalyticsContext, OpenCause.Manual, hasAnimation: false, new LiveOpsParams().Add("screen", "info"));

    public void NotifyInfoClosed() => m_info.Closed(true, m_info.Opening);

    protected override void OnStateLoaded()
    {
        PendingCollectProgress = null;
        if (!IsJoined || TowerTrapStepPlan.IsValid(State.StepPlayerCounts, LobbySize, RequiredWins, out string? reason)) return;
        Log.Warning($"[TowerTrap] The saved plan does not fit stage {StageIndex + 1} ({reason}); drawing a new one.");
        State.StepPlayerCounts = null;
        BuildStepPlan();
        Save();
    }

    protected override int DismissEmptyResult()
    {
        SettleRun();
        return State.SettledProgress;
    }

    protected override int CountOwed() => HasPendingWin ? 1 : 0;

    protected override void TickLifecycle()
    {
        if (m_heldByOtherTrap != IsHeldByOtherTrap)
        {
            m_heldByOtherTrap = IsHeldByOtherTrap;
            RaiseChanged();
        }

        if (State.HasCycle && Now >= State.CycleEndMs) SendDayEnd(isDebug: false);
        if (FallShown && EndsInFall && (UIController.Instance == null || !UIController.Instance.TowerTrapUI.IsShown)) SettleRun();
    }

    protected override void BeginDueRound()
    {
        if (!TowerTrapRules.CanRollCycle(State, Today)) return;
        TowerTrapRules.RollCycle(State, Today);
        State.DayConfigVersion = TowerTrapConfig.ConfigVersion;
        Begin(State);
    }

    protected override void ReportStarted(bool isMigrated) => LiveOpsAnalytics.Start(WindowContext, new LiveOpsParams()
        .Add("lobby_size", LobbySize).Add("unlock_level", UnlockLevel)
        .Add("duration_ms", State.CycleEndMs - State.CycleStartMs).Add("stage_count", Config.StageCount)
        .Add("stage_wins_json", OfAllStages(Config.GetRequiredWins)).Add("stage_pots_json", OfAllStages(Config.GetGrandPrizePot))
        .Add("retry_cooldown_ms", Config.LostRetryCooldownMs));

    protected override LiveOpsParams StartPopupParams() =>
        StageParams().Add("screen", "start").Add("on_cooldown", RetryCooldownRemainingMs > 0).Add("pot", GrandPrizePot);

    protected override LiveOpsParams ScreenParams() =>
        StageParams().Add("progress", Progress).Add("players_left", GetRemainingPlayers(Progress))
            .Add("resolving", Outcome != null);

    static string Variant(int pinned) => LiveOpsVariants.TowerTrap(pinned >= 1 ? pinned : TowerTrapConfig.ConfigVersion);

    void GrantReward()
    {
        Reward[] rewards = [new(GameResourceType.Coin, RewardAmount)];
        State.CoinsWon = int.CreateSaturating((long)State.CoinsWon + RewardAmount);
        Pay(rewards, StepId, State.CycleId, State.RewardGrantId ??= GrantIds.New());
        LiveOpsAnalytics.StepCompleted(AnalyticsContext, StepId, StageIndex, StepType, isAutoClaim: true, rewards,
            State.RewardGrantId, StageParams().Add("winners", WinnersCount));
    }

    void BuildStepPlan()
    {
        int winners = Config.RollWinnerCount(StageIndex, Rng.Shared.Value), first = Math.Max(1, PlayerLevel - Progress);
        State.StepLevelTypes = ResolveLevelTypes(first);
        string origin = "script";
        try
        {
            State.StepPlayerCounts =
                TowerTrapStepPlan.CalculateWithScript(Config.StepPlanScriptSource, State.StepLevelTypes, winners, LobbySize);
        }
        catch (Exception exception)
        {
            Log.Exception(new InvalidOperationException(
                "[TowerTrap] The step-plan script failed; this run uses the built-in curve.", exception));
            State.StepPlayerCounts = TrapPlan.BuildFallbackPlan(LobbySize, RequiredWins, winners);
            origin = "fallback";
        }

        Log.Message($"[TowerTrap] Step plan from the {origin} for levels {first}-{first + RequiredWins - 1} "
            + $"[{string.Join(',', State.StepLevelTypes)}], {winners} winners: {TrapPlan.Format(State.StepPlayerCounts)}");
    }

    LiveOpsParams StageParams() => new LiveOpsParams().Add("stage_index", StageIndex);

    string OfAllStages(Func<int, int> value) => LenientJson.Write(Enumerable.Range(0, Config.StageCount).Select(value));

    void SendJoin(JoinSource source)
    {
        var run = StageParams().Add("required_wins", RequiredWins).Add("pot", GrandPrizePot)
            .Add("target_winners", State.StepPlayerCounts![^1])
            .Add("stage_plan_json", LenientJson.Write(State.StepPlayerCounts)).Add("run_number", State.RunCount)
            .Add("join_source",
                source switch { JoinSource.StartPopup => "start_popup", JoinSource.PlayPopup => "play_popup", _ => "debug" });
        if (State.RunCount == 1) LiveOpsAnalytics.Joined(AnalyticsContext, "manual", run);
        LiveOpsAnalytics.RunStarted(AnalyticsContext, run);
    }

    void SendWin(int completedLevel)
    {
        LiveOpsAnalytics.Progress(AnalyticsContext, Progress, 1, LevelController.SessionId,
            StageParams().Add("players_left", GetRemainingPlayers(Progress)).Add("completed_level", completedLevel));
        if (!HasPendingWin) return;
        LiveOpsAnalytics.StepReached(AnalyticsContext, StepId, StageIndex, StepType, RequiredWins, StageParams());
        SendRunEnded(
            "won", StageParams().Add("winners", WinnersCount).Add("reward", RewardAmount).Add("run_number", State.RunCount));
    }

    /// <summary>The end of an undecided run and of the day, each once.</summary>
    void SendDayEnd(bool isDebug)
    {
        if (IsJoined && !State.RunEndSent)
        {
            State.RunEndSent = true;
            Save();
            SendRunEnded("expired", StageParams().Add("run_number", State.RunCount).AddIfTrue("debug", isDebug));
        }

        if (State.CompletedSent) return;
        State.CompletedSent = true;
        Save();
        int cleared = Math.Min(Config.StageCount, StageIndex + (HasPendingWin ? 1 : 0));
        bool hasFinished = IsJoined ? HasPendingWin : State.RunStageIndex < StageIndex;
        int? lastStep = State.RunCount < 1 ? null : IsJoined ? Progress : State.SettledProgress;
        var day =
            new LiveOpsParams().Add("stages_cleared", cleared).Add("coins_won", State.CoinsWon).Add("run_count", State.RunCount)
            .AddNullable("winners", lastStep == null ? null : Math.Max(1, BotWinners + (hasFinished ? 1 : 0)))
            .AddIfTrue("debug", isDebug);
        LiveOpsAnalytics.Completed(AnalyticsContext, !isDebug,
            cleared >= Math.Max(1, Config.StageCount) ? "completed" : "expired", null, lastStep, lastStep, null,
            HasPendingWin, HasPendingWin ? State.RewardGrantId : null, day);
    }

    public enum JoinSource { StartPopup, PlayPopup, Debug }
}
