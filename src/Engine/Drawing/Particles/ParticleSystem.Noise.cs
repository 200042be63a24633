/*
 * Gives particles a turbulent wind derived from Perlin noise. Whirl samples the noise at a
 * particle's position and the system's time. Blow turns the result into a velocity for the motion
 * step, and SwellOf turns it into a size factor for the look. Nothing is stored between them, so
 * each samples anew.
 */
using System.Numerics;
using Engine.Maths;

namespace Engine.Drawing;

/// <summary>Turbulence: noise added to the particles' motion.</summary>
public sealed partial class ParticleSystem
{
    /// <returns>The velocity that the wind gives the particle.</returns>
    Vector3 Blow(ref Particle particle, ParticleNoise noise, float seconds)
    {
        float life = particle.Life, random = particle.Vary(VaryNoise);
        var wind = Whirl(particle, noise);
        // Rotation uses the raw wind, before the strengths that apply to position only.
        if (noise.RotationAmount != null) particle.Rotation.Z += wind.Z * noise.RotationAmount.Evaluate(life, random) * seconds;
        var strength = new Vector3(noise.Strength.Evaluate(life, random));
        if (noise.StrengthY != null) strength.Y = noise.StrengthY.Evaluate(life, random);
        if (noise.StrengthZ != null) strength.Z = noise.StrengthZ.Evaluate(life, random);
        strength *= noise.PositionAmount.Evaluate(life, random);
        // Damping weakens fine noise: strength 2 at frequency 4 pushes with 0.5.
        return wind * (noise.Damping ? strength / noise.Frequency : strength);
    }

    /// <summary>From -1 to 1 on each axis.</summary>
    Vector3 Whirl(in Particle particle, ParticleNoise noise)
    {
        float time = m_time * noise.Speed.Evaluate(particle.Life, particle.Vary(VaryNoise));
        var sum = Vector3.Zero;
        float frequency = noise.Frequency, strength = 1, total = 0;
        for (int i = 0; i < noise.Octaves; i++)
        {
            var p = particle.Position * frequency;
            // The axes read the coordinates in different orders and with different shifts, so they
            // don't move in unison. Time scrolls the first coordinate.
            sum += (new Vector3(
                Sample(noise.Quality, p.Y + time, p.Z, p.X, 0),
                Sample(noise.Quality, p.Z + time, p.X, p.Y, 31),
                Sample(noise.Quality, p.X + time, p.Y, p.Z, 57)) * 2 - Vector3.One) * strength;
            total += strength;
            frequency *= noise.OctaveScale;
            strength *= noise.OctaveMultiplier;
        }

        // Dividing by the summed weights keeps the range whatever the octaves; weights 1 and 0.5
        // divide by 1.5. With no octaves the sum stays zero.
        if (total > 0) sum /= total;
        return noise.Remap is { } remap ? new Vector3(remap.Evaluate(sum.X), remap.Evaluate(sum.Y), remap.Evaluate(sum.Z)) : sum;
    }

    /// <summary>From 0 to 1. The third coordinate blends between slices that lie far apart in the flat noise.</summary>
    /// <param name="shift">Decorrelates the axes.</param>
    static float Sample(ParticleNoiseQuality quality, float x, float y, float z, float shift)
    {
        const float SliceDistance = 17.31f;
        // Low quality varies along one coordinate only, and the middle one ignores z.
        if (quality != ParticleNoiseQuality.High) return Noise.Perlin(x, (quality == ParticleNoiseQuality.Low ? 0.5f : y) + shift);
        float slice = MathF.Floor(z);
        y += shift + slice * SliceDistance;
        // For z = 2.25, slices 2 and 3 are blended by SmoothStep(0.25). At z = 3 the upper slice
        // becomes the lower one, so there is no jump.
        return float.Lerp(Noise.Perlin(x, y), Noise.Perlin(x, y + SliceDistance), Mathx.SmoothStep(z - slice));
    }

    /// <summary>How much larger or smaller the wind makes a particle.</summary>
    float SwellOf(in Particle particle, ParticleNoise noise) =>
        noise.SizeAmount == null
            ? 1
            : 1 + Whirl(particle, noise).Y * noise.SizeAmount.Evaluate(particle.Life, particle.Vary(VaryNoise));
}
