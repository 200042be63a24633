using System.Numerics;
using Engine.Maths;
using Engine.Objects;

namespace Engine.Drawing;

/// <summary>
/// Turbulence: smooth noise over position and time that moves particles. Curves run over the life of each particle.
/// </summary>
public sealed class ParticleNoise
{
    const uint VaryNoise = 8;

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

    /// <param name="particle">Is turned as well.</param>
    /// <param name="time">See <see cref="ParticleEmitter.Time"/>.</param>
    /// <param name="seconds">For how long it blows.</param>
    /// <returns>The velocity that the wind gives the particle.</returns>
    internal Vector3 Blow(ref Particle particle, float time, float seconds)
    {
        float life = particle.Life, random = particle.Vary(VaryNoise);
        var wind = WindAt(particle, time);
        if (RotationAmount != null) particle.Rotation.Z += wind.Z * RotationAmount.Evaluate(life, random) * seconds;
        var strength = new Vector3(Strength.Evaluate(life, random));
        if (StrengthY != null) strength.Y = StrengthY.Evaluate(life, random);
        if (StrengthZ != null) strength.Z = StrengthZ.Evaluate(life, random);
        strength *= PositionAmount.Evaluate(life, random);
        return wind * (Damping ? strength / Frequency : strength);
    }

    /// <summary>How much larger or smaller the wind makes a particle.</summary>
    internal float SwellOf(in Particle particle, float time) =>
        SizeAmount == null
            ? 1
            : 1 + WindAt(particle, time).Y * SizeAmount.Evaluate(particle.Life, particle.Vary(VaryNoise));

    /// <summary>From -1 to 1 on each axis.</summary>
    internal Vector3 WindAt(in Particle particle, float time)
    {
        time *= Speed.Evaluate(particle.Life, particle.Vary(VaryNoise));
        var sum = Vector3.Zero;
        float frequency = Frequency, strength = 1, total = 0;
        for (int i = 0; i < Octaves; i++)
        {
            var p = particle.Position * frequency;
            sum += (new Vector3(
                Sample(p.Y + time, p.Z, p.X, 0), Sample(p.Z + time, p.X, p.Y, 31), Sample(p.X + time, p.Y, p.Z, 57)) * 2
                - Vector3.One) * strength;
            total += strength;
            frequency *= OctaveScale;
            strength *= OctaveMultiplier;
        }

        if (total > 0) sum /= total;
        return Remap is { } remap ? new Vector3(remap.Evaluate(sum.X), remap.Evaluate(sum.Y), remap.Evaluate(sum.Z)) : sum;
    }

    /// <summary>From 0 to 1. The third coordinate blends between slices that lie far apart in the flat noise.</summary>
    /// <param name="shift">Decorrelates the axes.</param>
    float Sample(float x, float y, float z, float shift)
    {
        const float SliceDistance = 17.31f;
        if (Quality == ParticleNoiseQuality.Low) y = 0.5f;
        if (Quality != ParticleNoiseQuality.High) return Noise.Perlin(x, y + shift);
        float slice = MathF.Floor(z);
        y += shift + slice * SliceDistance;
        return float.Lerp(Noise.Perlin(x, y), Noise.Perlin(x, y + SliceDistance), Mathx.SmoothStep(z - slice));
    }
}

/// <summary>The number of dimensions of the noise. More cost more, and repeat less.</summary>
public enum ParticleNoiseQuality
{
    Low = 1,
    Medium = 2,
    High = 3,
}
