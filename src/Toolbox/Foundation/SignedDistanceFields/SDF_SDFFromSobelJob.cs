/*
 * Scans all edge positions for each pixel, so the work grows with the square of the pixel count.
 */
using System.Numerics;

namespace Foundation.SignedDistanceFields;

/// <summary>Each pixel's distance to the nearest edge from <see cref="SDF_EdgePositionJob"/>; 0.5 there, more inside.</summary>
public readonly record struct SDF_SDFFromSobelJob(
    Vector3[] Source, int Width, int Height, float Multiplier, float[] Result) : IPixelJob
{
    public void Execute(int index)
    {
        var place = new Vector2(index % Width, index / Width);
        float best = float.MaxValue;
        foreach (var edge in Source)
        {
            float distance = Vector2.DistanceSquared(new Vector2(edge.X, edge.Y), place);
            if (distance < best) best = distance;
        }

        // With a value of 0.8, a squared distance of 4 and a multiplier of 0.1 this gives (1 +
        // 0.2) / 2 = 0.6; a value of 0.2 gives 0.4. Nothing is clamped.
        Result[index] = (1 + MathF.Sign(Source[index].Z - 0.5f) * MathF.Sqrt(best) * Multiplier) / 2;
    }
}
