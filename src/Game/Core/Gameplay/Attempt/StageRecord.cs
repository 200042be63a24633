namespace Core.Gameplay;

/// <summary>The analytics data of one stage.</summary>
sealed class StageRecord
{
    /// <summary>The number of toys at the stage's start.</summary>
    public int ObstacleCount { get; set; }

    /// <summary>Its start was reported.</summary>
    public bool IsStarted { get; set; }

    public bool IsCleared { get; set; }

    /// <summary>How often the level stopped in it.</summary>
    public int EndSeq { get; set; }

    /// <summary>The attempt's counters when the stage began.</summary>
    public LevelPlayCounters Baseline { get; } = new();
}
