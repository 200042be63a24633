using Engine.Maths;
using Engine.Objects;

namespace Engine.Drawing;

/// <summary>A smooth wind that changes from place to place and with time. Curves run over the life of each particle.</summary>
public sealed class ParticleNoise
{
    /// <summary>In units a second.</summary>
    [Authored] public MinMaxCurve Strength { get; set; } = 1;

    /// <summary>Whirls a unit.</summary>
    [Authored] public float Frequency { get; set; } = 0.5f;

    /// <summary>How fast the whirls change.</summary>
    [Authored] public MinMaxCurve Speed { get; set; } = 0.3f;

    /// <summary>Larger whirls blow harder, so that they look alike at any frequency.</summary>
    [Authored] public bool Damping { get; set; }

    /// <summary>Layers of ever finer whirls.</summary>
    [Authored] public int Octaves { get; set; } = 1;

    /// <summary>The strength of each layer against the one before.</summary>
    [Authored] public float OctaveMultiplier { get; set; } = 0.5f;

    /// <summary>The frequency of each layer against the one before.</summary>
    [Authored] public float OctaveScale { get; set; } = 2;

    /// <summary>Shapes the noise: from what it is to what it shall be, both from -1 to 1.</summary>
    [Authored] public Curve? Remap { get; set; }

    /// <summary>How much of the wind moves particles.</summary>
    [Authored] public MinMaxCurve PositionAmount { get; set; } = 1;

    /// <summary>Degrees a second that it turns them by.</summary>
    [Authored] public MinMaxCurve? RotationAmount { get; set; }

    /// <summary>The part of their size that comes and goes with it.</summary>
    [Authored] public MinMaxCurve? SizeAmount { get; set; }
}
