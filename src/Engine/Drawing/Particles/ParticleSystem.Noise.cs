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
        if (noise.Remap != null)
            wind = new Vector3(noise.Remap.Evaluate(wind.X), noise.Remap.Evaluate(wind.Y), noise.Remap.Evaluate(wind.Z));
        if (noise.RotationAmount != null) particle.Rotation.Z += wind.Z * noise.RotationAmount.Evaluate(life, random) * seconds;
        float strength = noise.Strength.Evaluate(life, random) * noise.PositionAmount.Evaluate(life, random);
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
            sum += (new Vector3(
                Noise.Perlin(p.Y + time, p.Z),
                Noise.Perlin(p.Z + time, p.X + 31),
                Noise.Perlin(p.X + time, p.Y + 57)) * 2 - Vector3.One) * strength;
            total += strength;
            frequency *= noise.OctaveScale;
            strength *= noise.OctaveMultiplier;
        }

        return total > 0 ? sum / total : default;
    }

    /// <summary>How much larger or smaller the wind makes a particle.</summary>
    float SwellOf(in Particle particle, ParticleNoise noise) =>
        noise.SizeAmount == null
            ? 1
            : 1 + Whirl(particle, noise).Y * noise.SizeAmount.Evaluate(particle.Life, particle.Vary(VaryNoise));
}
