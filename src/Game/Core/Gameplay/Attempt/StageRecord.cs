namespace Core.Gameplay;

/// <summary>What reports keep of one stage.</summary>
sealed class StageRecord
{
    /// <summary>At the start.</summary>
    public int ObstacleCount { get; set; }

    /// <summary>Its start was reported.</summary>
    public bool IsStarted { get; set; }

    public bool IsCleared { get; set; }

    /// <summary>How often the level stopped in it.</summary>
    public int EndSeq { get; set; }

    /// <summary>What the attempt had come to when the stage began.</summary>
    public LevelPlayCounters Baseline { get; } = new();
}
