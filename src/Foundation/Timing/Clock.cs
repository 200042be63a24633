namespace Foundation.Timing;

/// <summary>A counter of play time; serialized as it is.</summary>
public sealed class Clock
{
    public string Name { get; set; } = "";

    public bool IsPaused { get; set; }

    public bool IsPersistent { get; set; }

    /// <summary>Keeps running while the player is away. Only clocks of older saves do.</summary>
    public bool IncludeOfflineTime { get; set; }

    /// <summary>Unix milliseconds.</summary>
    public long StartTime { get; set; }

    /// <summary>Milliseconds.</summary>
    public long AccumulatedTime { get; set; }

    public long LastSavedTime { get; set; }
}
