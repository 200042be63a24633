namespace Core.LiveOps.TroubleTrap;

/// <summary>The saved state of the crossing: its window, and the open or last run. Times are Unix milliseconds.</summary>
public sealed class TroubleTrapState : RoundState
{
    public string? EventId;
    public long StartMs, EndMs;

    /// <summary>Also while the run is decided, until it is released.</summary>
    public bool Joined;

    /// <summary>Stays after the run, until the next window.</summary>
    public long JoinedMs;

    public int Progress;
    public bool Eliminated, ResolveSeen, RewardClaimed;

    /// <summary>What the screen has played of the run; -1 without one.</summary>
    public int LastAnimatedProgress = -1;

    public bool StartAnimationPlayed;
    public long RejoinCooldownEndMs, StartPopupCooldownEndMs;
    public bool LastRunLost;
    public int[]? StagePlayerCounts;
    public string? StagePlanSource;
    public int StartLevel, ConfigVersion;
    public string? RunId;
    public int RunCount;
    public bool RunEndSent, WonThisWindow;
    public int BestProgress;

    public string? RewardGrantId;
    public bool CompletedSent;

    public bool HasEvent => !string.IsNullOrEmpty(EventId);

    public bool IsTakingPart(long nowMs) => HasEvent && (Joined || (nowMs < EndMs && JoinedMs > 0));
}
