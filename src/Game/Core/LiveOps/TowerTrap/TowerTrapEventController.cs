using Core.LiveOps.Traps;
using Core.LiveOps.TroubleTrap;

namespace Core.LiveOps.TowerTrap;

/// <summary>Crumbly Castle: each day a ladder of stages, each a run of wins in a row whose finishers share a pot.</summary>
public sealed partial class TowerTrapEventController()
    : TrapEventController<TowerTrapEventController, TowerTrapState>(Key, "tower_trap_state", "[TowerTrap]")
{
    public const string Key = "tower_trap";
    public const string QueueKey = "TowerTrapEventController";

    bool m_heldByTroubleTrap;

    public enum JoinSource { StartPopup, PlayPopup, Debug }

    [Authored] public TowerTrapConfig Config { get; private set; } = new();

    public override LiveOpsButtonId ButtonId => new("TowerTrap", LiveOpsButtonGroup.MultiplayerEvent, 16);

    /// <summary>A joined run is played to its end even if the event is switched off.</summary>
    public override bool IsFeatureEnabled => Config.Enabled || IsJoined;
    public override int UnlockLevel => Config.StartingLevel;
    public override bool IsUnlocked => IsJoined || (base.IsUnlocked && !IsHeldByTroubleTrap);
    public override bool IsTeaserCandidate => Config.Enabled && !IsJoined && !IsHeldByTroubleTrap && PlayerLevel < UnlockLevel;
    public override bool HasActiveEvent => IsJoined || (HasActiveDay && !IsLadderComplete);
    public override long RemainingMs => State.HasCycle ? Math.Max(0, State.CycleEndMs - Now) : 0;

    public bool HasCycle => State.HasCycle;
    public bool HasActiveDay => State.HasCycle && State.CycleStartMs <= Now && Now < State.CycleEndMs;
    public bool IsNextDayOpen =>
        Config.Enabled && PlayerLevel >= UnlockLevel && !IsHeldByTroubleTrap && TowerTrapRules.IsNextDayOpen(State, Today);
    public int StageIndex => State.StageIndex;
    public bool IsLadderComplete => StageIndex >= Config.StageCount;
    public override int RequiredWins => Config.GetRequiredWins(StageIndex);
    public override int LobbySize => Config.LobbySize;
    public int GrandPrizePot => IsJoined && State.RunPot > 0 ? State.RunPot : Config.GetGrandPrizePot(StageIndex);
    public long RetryCooldownRemainingMs => IsJoined ? 0 : Math.Max(0, State.RetryCooldownEndMs - Now);
    public bool CanJoin => IsUnlocked && TowerTrapRules.CanStartRun(State, Now, Config.StageCount);
    public bool NeedsStartIntro => CanJoin && Now >= State.StartPopupCooldownEndMs && !IsStartIntroSeen;

    public override string WarningType => "TowerTrap";

    protected override string? PlanScriptSource => Config.StepPlanScriptSource;

    static bool IsHeldByTroubleTrap => TroubleTrapEventController.Instance.IsTakingPart;

    bool IsStartIntroSeen => State.StartIntroStage == StageIndex && State.StartIntroCycleId == State.CycleId;
    long Now => NowMs + DebugClockOffsetMs;
    FixedPeriodSchedule Schedule => field ??= TowerTrapRules.CreateDailySchedule(Config.DailyResetHourUtc);
    ProgressOfferWindow Today => Schedule.Resolve(Now);

    public override double CalculatePriorityScore() => LiveOpsButtonPriority.Score(TimeSpan.MillisecondsPerDay);

    public void SuppressStartPopup()
    {
        State.StartPopupCooldownEndMs = Now + Config.StartPopupCooldownMs;
        Save();
    }

    public void AcknowledgeStart()
    {
        if (!State.HasCycle || IsStartIntroSeen) return;
        (State.StartIntroCycleId, State.StartIntroStage) = (State.CycleId, StageIndex);
        Save();
    }

    /// <summary>The player asks for the outcome that waits.</summary>
    public bool RequestResolvePresentation() =>
        Request<TowerTrapResolveSequence>(QueueKey) || Request<TowerTrapMenuResolveSequence>(QueueKey);

    protected override void OnStateLoaded()
    {
        PendingCollectProgress = null;
        if (!IsJoined || TowerTrapStepPlan.IsValid(State.StepPlayerCounts, LobbySize, RequiredWins, out string? reason)) return;
        Log.Warning($"[TowerTrap] The saved plan does not fit stage {StageIndex + 1} ({reason}); drawing a new one.");
        BuildStepPlan();
        Save();
    }

    protected override void TickLifecycle()
    {
        if (m_heldByTroubleTrap != IsHeldByTroubleTrap)
        {
            m_heldByTroubleTrap = IsHeldByTroubleTrap;
            RaiseChanged();
        }
        TickDay();
        if (FallShown && EndsInFall && (UIController.Instance == null || !UIController.Instance.TowerTrapUI.IsShown)) SettleRun();
    }

    void TickDay()
    {
        if (State.HasCycle && Now >= State.CycleEndMs) SendDayEnd(isDebug: false);
        if (!IsUnlocked || !TowerTrapRules.CanRollCycle(State, Today) || LiveOpsSessionPhase.HoldsWindowStart(QueueKey)) return;
        TowerTrapRules.RollCycle(State, Today);
        (State.DayConfigVersion, State.AnalyticsStartSent) = (TowerTrapConfig.ConfigVersion, true);
        Save();
        SendStart();
        RaiseChanged();
    }
}
