using Core.LiveOps.Traps;
using Engine.Loop;

namespace Core.LiveOps.TroubleTrap;

/// <summary>Crab Crossing: within a window, runs of wins in a row whose survivors share a pot.</summary>
public sealed partial class TroubleTrapEventController()
    : TrapEventController<TroubleTrapEventController, TroubleTrapState>(Key, StateKey, "[TroubleTrap]")
{
    public const string Key = "trouble_trap";
    public const string QueueKey = "TroubleTrapEventController";
    public const string StateKey = "trouble_trap_state", StartSeenKey = "trouble_trap_start_seen";

    bool m_wasUnlocked;

    static TroubleTrapEventController() => FreshStart.Add(static () => DebugKeepOpen = false);

    /// <summary>Opens the event to every player of its level. Without it no new window starts.</summary>
    public static bool DebugKeepOpen { get; set; }

    [Authored] public TroubleTrapConfig Config { get; private set; } = new();

    public override IEnumerable<string> SyncedKeys => [.. base.SyncedKeys, StartSeenKey];

    public override LiveOpsButtonId ButtonId => new("TroubleTrap", LiveOpsButtonGroup.MultiplayerEvent, 15);
    public override string WarningType => "TroubleTrap";
    public override bool IsFeatureEnabled => true;
    public override int UnlockLevel => Config.StartingLevel;
    public override bool IsUnlocked => (DebugKeepOpen || IsTakingPart) && base.IsUnlocked;
    public override bool HasActiveEvent => RemainingMs > 0;
    public override long RemainingMs => HasEvent ? Until(State.EndMs) : 0;
    public override int RequiredWins => Config.RequiredWins;
    public override int LobbySize => Config.LobbySize;

    public string? EventId => State.EventId;
    public bool HasEvent => State.HasEvent;
    public bool IsTakingPart => State.IsTakingPart(NowMs);
    public int CurrentConfigVersion => Config.CurrentConfigVersion;
    public int ActiveConfigVersion => IsJoined ? Config.ResolveConfigVersion(State.ConfigVersion) : CurrentConfigVersion;
    public int GrandPrizeAmount => Config.GetGrandPrizePot(ActiveConfigVersion);
    public bool LastRunLost => State.LastRunLost;
    public long RejoinCooldownRemainingMs => TimeUtility.LeftOfPause(
        State.RejoinCooldownEndMs, LastRunLost ? Config.LostRejoinCooldownMs : State.EndMs - State.StartMs);
    public long StartPopupCooldownRemainingMs =>
        TimeUtility.LeftOfPause(State.StartPopupCooldownEndMs, Config.StartPopupCooldownMs);

    /// <summary>The wait after a lost run has outlasted its window, and holds back the next.</summary>
    public bool IsAwaitingLossCooldown => LastRunLost && RejoinCooldownRemainingMs > 0 && !HasActiveEvent;

    public override double CalculatePriorityScore() =>
        HasEvent ? LiveOpsButtonPriority.Score(State.StartMs, State.EndMs) : LiveOpsButtonPriority.Score(Config.EventDurationMs);

    /// <summary>Also in the middle of a window.</summary>
    public void StartNewEvent()
    {
        SendWindowCompletedIfDue();
        long now = NowMs;
        State = new TroubleTrapState { EventId = $"tt_{now}", StartMs = now, EndMs = now + Config.EventDurationMs };
        PendingCollectProgress = null;
        SendStart(migrated: false);
        RaiseChanged();
    }

    public void FinishEventNow()
    {
        if (!HasEvent) return;
        State.EndMs = NowMs;
        SaveAndNotify();
    }

    protected override void TickLifecycle()
    {
        SettleTimedOutRun();
        SendWindowCompletedIfDue();
        EnsureActiveEvent();

        // The menu's button must be notified of the switch, too.
        if (m_wasUnlocked == IsUnlocked) return;
        m_wasUnlocked = IsUnlocked;
        RaiseChanged();
    }

    /// <summary>Completes states of older versions, and plans a run anew whose plan no longer fits.</summary>
    protected override void OnStateLoaded()
    {
        PendingCollectProgress = null;
        bool isDirty = IsJoined && RepairRun();
        if (HasEvent && !State.AnalyticsStartSent) SendStart(migrated: true);
        else if (isDirty) Save();
    }

    static long Until(long endMs) => endMs > NowMs ? endMs - NowMs : 0;

    bool RepairRun()
    {
        string before = LiveOpsJson.Write(State);
        State.Progress = Math.Max(0, State.Progress);
        if (!TroubleTrapStagePlanner.IsValidPlan(State.StagePlayerCounts, LobbySize, RequiredWins, out _))
            BuildStagePlan(State.StartLevel = Math.Max(1, PlayerLevel - State.Progress));
        if (string.IsNullOrEmpty(State.RunId))
            (State.RunId, State.RunCount) = ($"{EventId}_{State.JoinedMs}", Math.Max(1, State.RunCount));
        State.BestProgress = Math.Max(State.BestProgress, State.Progress);
        if (IsWon) MarkRunWon();

        // A run that was paid or seen but never released would block both traps permanently.
        if (IsResolved && !NeedsResolve) ReleaseFromRun(Outcome);
        return LiveOpsJson.Write(State) != before;
    }

    void EnsureActiveEvent()
    {
        if (IsUnlocked && !HasActiveEvent && !NeedsResolve && !IsPresentingOutcome && !IsAwaitingLossCooldown
            && !LiveOpsSessionPhase.HoldsWindowStart(QueueKey)) StartNewEvent();
    }
}
