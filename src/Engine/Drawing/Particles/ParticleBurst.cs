using Engine.Maths;
using Engine.Objects;

namespace Engine.Drawing;

/// <summary>Emits many particles at once.</summary>
public sealed class ParticleBurst
{
    /// <summary>Seconds from the start of each round.</summary>
    [Authored] public float Time { get; set; }

    [Authored] public MinMaxCurve Count { get; set; } = 10;

    /// <summary>How often it happens in a round; 0 for as often as time allows.</summary>
    [Authored] public int Cycles { get; set; } = 1;

    /// <summary>Seconds between two cycles.</summary>
    [Authored] public float Interval { get; set; } = 0.1f;

    /// <summary>From 0 to 1, for each cycle anew.</summary>
    [Authored] public float Probability { get; set; } = 1;
}
