using System.Numerics;

namespace Foundation;

/// <summary>Seeded noise over a plane, in octaves: each one finer and weaker than the one before. Cameras shake by it.</summary>
public sealed class Perlin(int seed, int octaves, float persistence = 0.5f, float lacunarity = 2)
{
    const float Diagonal = 0.70710677f;

    /// <summary>One octave lies between the negative of this and this.</summary>
    const float Highest = 0.7071f;

    static readonly Vector2[] s_gradients =
    [
        new(1, 0), new(-1, 0), new(0, 1), new(0, -1),
        new(Diagonal, Diagonal), new(-Diagonal, Diagonal), new(Diagonal, -Diagonal), new(-Diagonal, -Diagonal),
    ];

    public int Octaves { private get; set; } = octaves;

    /// <summary>How strong an octave is, measured by the one before.</summary>
    public float Persistence { private get; set; } = persistence;

    /// <summary>How much finer an octave is than the one before.</summary>
    public float Lacunarity { private get; set; } = lacunarity;

    public float Evaluate(float x, float y, float min, float max)
    {
        float frequency = 1, amplitude = 1, totalAmplitude = 0, sum = 0;
        for (int i = 0; i < Octaves; i++)
        {
            float noise = EvaluateSingleOctave(frequency * x, frequency * y);
            sum += amplitude * ((noise + Highest) / (2 * Highest));
            totalAmplitude += amplitude;
            frequency *= Lacunarity;
            amplitude *= Persistence;
        }

        return FMath.Lerp(min, max, FMath.Clamp01(sum / totalAmplitude));
    }

    /// <summary>Zero at whole coordinates.</summary>
    public float EvaluateSingleOctave(float x, float y)
    {
        int ix = (int)MathF.Floor(x), iy = (int)MathF.Floor(y);
        var offset = new Vector2(x - ix, y - iy);
        float u = FMath.Clamp01(Fade(offset.X)), v = FMath.Clamp01(Fade(offset.Y));
        float lower = FMath.Lerp(Slope(ix, iy, offset), Slope(ix + 1, iy, offset - Vector2.UnitX), u);
        float upper = FMath.Lerp(Slope(ix, iy + 1, offset - Vector2.UnitY), Slope(ix + 1, iy + 1, offset - Vector2.One), u);
        return FMath.Lerp(lower, upper, v);
    }

    float Slope(int ix, int iy, Vector2 offset) => Vector2.Dot(s_gradients[Hash(ix, iy) & 7], offset);

    int Hash(int x, int y)
    {
        int hash = x * 374761393 ^ y * 668265263 ^ seed;
        hash ^= hash >> 13;
        hash *= 1274126177;
        return hash ^ hash >> 16;
    }

    static float Fade(float t) => t * t * t * (10 + t * (6 * t - 15));
}
