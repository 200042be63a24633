using System.Numerics;

namespace Foundation.SignedDistanceFields;

/// <summary>
/// Looks for the nearest pixel of the other sign, everywhere: exact and slow. The result is 0.5 at an edge and reaches 0 and 1
/// at a distance of the diagonal divided by the factor.
/// </summary>
public readonly record struct SDF_BruteJob(float[] Source, int Width, int Height, float SpreadFactor, float[] Result) : IPixelJob
{
    public void Execute(int index)
    {
        float value = Source[index], best = 100_000;
        for (int other = 0; other < Source.Length; other++)
        {
            if (value * Source[other] > 0) continue;
            var way = new Vector2(ToEdge(other % Width - index % Width), ToEdge(other / Width - index / Width));
            best = MathF.Min(best, way.LengthSquared());
        }

        float distance = MathF.Sqrt(best) * SpreadFactor / new Vector2(Width, Height).Length();
        Result[index] = Math.Clamp((MathF.Sign(value) * distance + 1) / 2, 0, 1);
    }

    /// <summary>The edge lies halfway between two pixels.</summary>
    static float ToEdge(int difference) => difference - MathF.Sign(difference) * 0.5f;
}
