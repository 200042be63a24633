namespace Core.Analytics;

/// <summary>Who opened a screen.</summary>
public enum OpenCause
{
    /// <summary>The player.</summary>
    Manual = 0,

    /// <summary>The game by itself.</summary>
    Auto = 1,
}
