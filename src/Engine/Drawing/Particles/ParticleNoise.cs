using Engine.Maths;
using Engine.Objects;

namespace Engine.Drawing;

/// <summary>
/// Turbulence: smooth noise over position and time that moves particles. Curves run over the life of each particle.
/// </summary>
public sealed class ParticleNoise
{
    /// <summary>In units a second.</summary>
    [Authored] public MinMaxCurve Strength { get; set; } = 1;

    /// <summary>Along that axis alone, in place of <see cref="Strength"/>.</summary>
    [Authored] public MinMaxCurve? StrengthY { get; set; }

    /// <inheritdoc cref="StrengthY"/>
    [Authored] public MinMaxCurve? StrengthZ { get; set; }

    [Authored] public ParticleNoiseQuality Quality { get; set; } = ParticleNoiseQuality.Medium;

    /// <summary>Spatial frequency of the noise, per unit.</summary>
    [Authored] public float Frequency { get; set; } = 0.5f;

    /// <summary>How fast the noise changes over time.</summary>
    [Authored] public MinMaxCurve Speed { get; set; } = 0.3f;

    /// <summary>Scales the strength with the wavelength, so that the noise looks alike at any frequency.</summary>
    [Authored] public bool Damping { get; set; }

    /// <summary>The number of ever finer noise layers.</summary>
    [Authored] public int Octaves { get; set; } = 1;

    /// <summary>The strength of each layer against the one before.</summary>
    [Authored] public float OctaveMultiplier { get; set; } = 0.5f;

    /// <summary>The frequency of each layer against the one before.</summary>
    [Authored] public float OctaveScale { get; set; } = 2;

    /// <summary>Remaps the noise value; input and output are from -1 to 1.</summary>
    [Authored] public Curve? Remap { get; set; }

    /// <summary>How much of the wind moves particles.</summary>
    [Authored] public MinMaxCurve PositionAmount { get; set; } = 1;

    /// <summary>Degrees a second that it turns them by.</summary>
    [Authored] public MinMaxCurve? RotationAmount { get; set; }

    /// <summary>The part of their size that comes and goes with it.</summary>
    [Authored] public MinMaxCurve? SizeAmount { get; set; }
}

/// <summary>The number of dimensions of the noise. More cost more, and repeat less.</summary>
public enum ParticleNoiseQuality
{
    Low = 1,
    Medium = 2,
    High = 3,
}
