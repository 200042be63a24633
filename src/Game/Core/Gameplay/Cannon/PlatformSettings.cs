namespace Core.Gameplay;

/// <summary>When, and how far, physics is reduced to keep the frame rate.</summary>
public sealed class PlatformSettings
{
    /// <summary>A frame is bad if it takes longer than its budget times this.</summary>
    [Authored] public float BadFrameFactor { get; set; } = 1.15f;

    /// <summary>A frame is good if it takes less than its budget times this.</summary>
    [Authored] public float GoodFrameFactor { get; set; } = 1.05f;

    /// <summary>Seconds of bad frames before the quality falls.</summary>
    [Authored] public float DegradeDelaySeconds { get; set; } = 0.125f;

    /// <summary>Seconds of good frames before it rises.</summary>
    [Authored] public float RestoreDelaySeconds { get; set; } = 1;

    /// <summary>Seconds that the whole fall takes.</summary>
    [Authored] public float DegradeSeconds { get; set; } = 0.5f;

    [Authored] public float RestoreSeconds { get; set; } = 2;

    /// <summary>A level starts with twice this time at full quality, whatever the frames.</summary>
    [Authored] public float LevelStartGraceSeconds { get; set; } = 1;

    /// <summary>Steps a second at the lowest quality.</summary>
    [Authored] public float MinPhysicsStepHz { get; set; } = 50;

    [Authored] public int MinSolverIterations { get; set; } = 12;

    [Authored] public int MinVelocitySolverIterations { get; set; } = 3;
}
