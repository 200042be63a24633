using System.Numerics;
using Engine.Maths;

namespace Foundation.ParticleEffects;

/// <summary>A field of whirls: the level lines of a smooth noise, so nothing gathers or thins out in it.</summary>
static class CurlNoise
{
    /// <summary>Between the points of which a slope is taken. Much smaller ones would drown in rounding.</summary>
    const float Step = 1 / 128f;

    public static Vector2 Sample(Vector2 place)
    {
        float here = Noise.Perlin(place.X, place.Y);
        return new Vector2(Noise.Perlin(place.X, place.Y + Step) - here, here - Noise.Perlin(place.X + Step, place.Y)) / Step;
    }

    /// <summary>The mean of all layers, weighted by their strength.</summary>
    public static Vector2 SampleOctaves(Vector2 place, ParticleNoiseSettings settings)
    {
        var sum = Vector2.Zero;
        float amplitude = 1, total = 0, frequency = settings.Frequency;
        float fade = settings.Damping ? settings.OctaveMultiplier * settings.OctaveMultiplier : settings.OctaveMultiplier;
        for (int i = 0; i < settings.OctaveCount; i++)
        {
            sum += Sample(place * frequency) * amplitude;
            total += amplitude;
            frequency *= settings.OctaveScale;
            amplitude *= fade;
        }

        return total > 0 ? sum / total : sum;
    }
}
