namespace Core.LiveOps.TowerTrap;

/// <summary>The saved state of the tower: its day, and the open or last run. Times are Unix milliseconds.</summary>
public sealed class TowerTrapState
{
    public string? CycleId, StartIntroCycleId;
    public long CycleStartMs, CycleEndMs, StartPopupCooldownEndMs, RetryCooldownEndMs;
    public int StageIndex, StartIntroStage, DayConfigVersion, RunCount, CoinsWon;
    public bool AnalyticsStartSent, CompletedSent;

    public string? RunId, RewardGrantId;
    public long RunStartMs, RunEndMs;
    public bool Joined, Eliminated, FallShown, RunEndSent;
    public int Progress, ShownProgress, SettledProgress, RunPot, RunConfigVersion, RunStageIndex;
    public int[]? StepPlayerCounts;
    public string[]? StepLevelTypes;

    public bool HasCycle => !string.IsNullOrEmpty(CycleId);
}
