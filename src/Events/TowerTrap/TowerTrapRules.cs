namespace Core.LiveOps.TowerTrap;

/// <summary>The rules of days and runs. They read no clock, save nothing and send nothing.</summary>
public static class TowerTrapRules
{
    public static FixedPeriodSchedule CreateDailySchedule(int resetHourUtc) =>
        new(TimeSpan.MillisecondsPerDay, 0, Math.Clamp(resetHourUtc, 0, 23) * TimeSpan.MillisecondsPerHour);

    public static bool CanRollCycle(TowerTrapState s, ProgressOfferWindow window) =>
        !s.Joined && window.Active && (!s.HasCycle || s.CycleStartMs != window.StartMs);

    public static bool IsNextDayOpen(TowerTrapState s, ProgressOfferWindow window) =>
        s.HasCycle && window.Active && s.CycleStartMs < window.StartMs;

    public static void RollCycle(TowerTrapState s, ProgressOfferWindow window)
    {
        s.CycleId = $"towertrap_{window.StartMs}";
        s.CycleStartMs = window.StartMs;
        s.CycleEndMs = window.EndMs;
        s.StartPopupCooldownEndMs = 0;
        s.RetryCooldownEndMs = 0;
        s.StageIndex = 0;
        s.DayConfigVersion = 0;
        s.RunCount = 0;
        s.CoinsWon = 0;
        s.AnalyticsStartSent = false;
        s.IntroShown = false;
        s.CompletedSent = false;
    }

    public static bool CanStartRun(TowerTrapState s, long nowMs, int stageCount) => s.HasCycle && nowMs >= s.CycleStartMs
        && nowMs < s.CycleEndMs && !s.Joined && s.StageIndex < stageCount && nowMs >= s.RetryCooldownEndMs;

    public static bool StartRun(TowerTrapState s, long nowMs, int stageCount)
    {
        if (!CanStartRun(s, nowMs, stageCount)) return false;
        s.Joined = true;
        s.UntoldResult = null;
        s.RunStartMs = nowMs;
        s.RunEndMs = s.CycleEndMs;
        s.RunStageIndex = s.StageIndex;
        s.FallShown = false;
        s.Eliminated = false;
        s.RunEndSent = false;
        s.ShownProgress = 0;
        s.Progress = 0;
        s.RunPot = 0;
        s.RunConfigVersion = 0;
        s.RunId = $"{s.CycleId}_s{s.StageIndex + 1}_{nowMs}";
        s.StepPlayerCounts = null;
        s.StepLevelTypes = null;
        s.RewardGrantId = null;
        s.RunCount++;
        return true;
    }

    public static bool IsRunAtStake(TowerTrapState s, long nowMs, int requiredWins) =>
        s.Joined && OutcomeOf(s, nowMs, requiredWins) == null;

    /// <summary>Null without a run, and while it is being played. A win stands even after the deadline.</summary>
    public static TowerTrapRunOutcome? OutcomeOf(TowerTrapState s, long nowMs, int requiredWins) =>
        !s.Joined ? null
        : s.Progress >= requiredWins ? TowerTrapRunOutcome.Won
        : s.Eliminated ? TowerTrapRunOutcome.Lost
        : nowMs >= s.RunEndMs ? TowerTrapRunOutcome.TimedOut : null;

    public static void SettleRun(TowerTrapState s, TowerTrapRunOutcome outcome, long nowMs, long lostRetryCooldownMs)
    {
        s.RetryCooldownEndMs = outcome == TowerTrapRunOutcome.Lost ? nowMs + lostRetryCooldownMs : 0;
        if (outcome == TowerTrapRunOutcome.Won)
        {
            s.StageIndex++;
            s.IntroShown = false;
            s.StartPopupCooldownEndMs = 0;
        }

        s.SettledProgress = s.Progress;
        s.Joined = false;
        s.Eliminated = false;
        s.RunStartMs = 0;
        s.RunEndMs = 0;
        s.RunPot = 0;
        s.Progress = 0;
    }
}

/// <summary>How a run ended.</summary>
public enum TowerTrapRunOutcome
{
    Won,
    Lost,
    TimedOut,
}

/// <summary>The saved state of the tower: its day, and the open or last run. Times are Unix milliseconds.</summary>
public sealed class TowerTrapState : RoundState
{
    public string? CycleId;
    public long CycleStartMs, CycleEndMs, StartPopupCooldownEndMs, RetryCooldownEndMs;
    public int StageIndex, DayConfigVersion, RunCount, CoinsWon;
    public bool CompletedSent;

    public string? RunId, RewardGrantId;
    public long RunStartMs, RunEndMs;
    public bool Joined, Eliminated, FallShown, RunEndSent;
    public int Progress, ShownProgress, SettledProgress, RunPot, RunConfigVersion, RunStageIndex;
    public int[]? StepPlayerCounts;
    public string[]? StepLevelTypes;

    // Old saves name the day and then the stage that the player was introduced to, each after the present one.
    public string? StartIntroCycleId { set => IntroShown = value == CycleId; }
    public int StartIntroStage { set => IntroShown &= value == StageIndex; }

    public bool HasCycle => !string.IsNullOrEmpty(CycleId);
}
