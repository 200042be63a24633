namespace Core.Gameplay;

/// <summary>A back-and-forth movement along one axis of a platform, relative to where the platform was placed.</summary>
public sealed class Oscillation
{
    [Authored] public bool Enabled { get; set; }

    [Authored] public float Min { get; set; } = -1;

    [Authored] public float Max { get; set; } = 1;

    /// <summary>In units a second.</summary>
    [Authored] public float Speed { get; set; } = 1;

    /// <summary>Where it goes first: -1 towards the lower end, 1 towards the upper one.</summary>
    [Authored] public int Direction { get; set; } = 1;

    public (float Min, float Max) Reach => Enabled ? (Min, Max) : (0, 0);
}
