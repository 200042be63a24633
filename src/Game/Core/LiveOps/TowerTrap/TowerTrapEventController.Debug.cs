using Core.LiveOps.Traps;

namespace Core.LiveOps.TowerTrap;

/// <summary>For the options panel.</summary>
public sealed partial class TowerTrapEventController
{
    public long DebugClockOffsetMs { get; private set; }

    public void DebugEndDayNow()
    {
        DebugClockOffsetMs += RemainingMs;
        TickAndNotify();
    }

    public void DebugReset()
    {
        if (State.HasCycle) SendDayEnd(isDebug: true);
        (DebugClockOffsetMs, State, PendingCollectProgress) = (0, new TowerTrapState(), null);
        SaveTickAndNotify();
    }

    public void DebugLogState() =>
        Log.Message($"[TowerTrap] unlocked {IsUnlocked} (level {PlayerLevel}), day {State.CycleId} "
        + $"({RemainingMs / 60_000} min left, debug clock +{DebugClockOffsetMs / 60_000} min), "
        + $"stage {StageIndex + 1}/{Config.StageCount}, joined {IsJoined}, "
        + $"progress {Progress}/{RequiredWins}, eliminated {State.Eliminated}, outcome {Outcome?.ToString() ?? "none"}, "
        + $"retry in {RetryCooldownRemainingMs / 1000}s, plan [{TrapPlan.Format(State.StepPlayerCounts)}], "
        + $"players left {GetRemainingPlayers(Progress)}, finishers {WinnersCount}, reward {RewardAmount}");
}
