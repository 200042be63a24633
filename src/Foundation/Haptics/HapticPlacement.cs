using Engine.Maths;

namespace Foundation.Haptics;

/// <summary>The placement of a timeline when it is rendered: on its own, or nested in another one.</summary>
readonly record struct HapticPlacement(float TimeScale)
{
    /// <summary>Seconds until the timeline begins.</summary>
    public float Start { get; init; }

    public float Intensity { get; init; } = 1;

    /// <summary>The intensity curve of the timeline round this one.</summary>
    public Curve? ParentCurve { get; init; }

    public float ParentTimeScale { get; init; } = 1;

    /// <summary>The intensity factor of this placement at the given seconds after its start.</summary>
    public float FactorAt(float seconds) => ParentCurve is { Keys.Length: > 1 }
        ? Intensity * ParentCurve.Evaluate((Start + seconds) / ParentTimeScale)
        : Intensity;
}
