using System.Numerics;

namespace Foundation.SignedDistanceFields;

/// <summary>Edges finer than a pixel, found by the slopes of the picture.</summary>
public static partial class SignedDistanceField
{
    /// <summary>Where there is no edge nearby.</summary>
    const float Nowhere = 100_000;

    /// <summary>The slope at each pixel, by two kernels of 3 × 3 numbers.</summary>
    public static void Sobel(
        ReadOnlySpan<float> source, int width, int height, ReadOnlySpan<float> horizontalKernel, ReadOnlySpan<float> verticalKernel, Span<Vector2> gradients)
    {
        for (int i = 0; i < source.Length; i++)
        {
            var gradient = Vector2.Zero;
            for (int k = 0; k < 9; k++)
            {
                // Beyond the border the picture goes on as it ends.
                int x = Math.Clamp(i % width + k % 3 - 1, 0, width - 1), y = Math.Clamp(i / width + k / 3 - 1, 0, height - 1);
                gradient += new Vector2(horizontalKernel[k], verticalKernel[k]) * source[y * width + x];
            }

            gradients[i] = gradient;
        }
    }

    /// <summary>Keeps only slopes that are the steepest across their edge, so that edges become thin.</summary>
    public static void SuppressNonMaxima(ReadOnlySpan<Vector2> source, int width, int height, Span<Vector2> result)
    {
        for (int i = 0; i < source.Length; i++)
        {
            float length = source[i].Length();
            result[i] = Vector2.Zero;
            if (length < 0.0001f) continue;
            float sector = MathF.Round(MathF.Atan2(source[i].Y, source[i].X) / (MathF.PI / 4));
            var (sin, cos) = MathF.SinCos(sector * MathF.PI / 4);
            int stepX = (int)MathF.Round(cos), stepY = (int)MathF.Round(sin);
            if (length >= LengthAt(source, i, stepX, stepY) && length >= LengthAt(source, i, -stepX, -stepY)) result[i] = source[i];
        }

        float LengthAt(ReadOnlySpan<Vector2> gradients, int i, int stepX, int stepY) =>
            gradients[Math.Clamp(i / width + stepY, 0, height - 1) * width + Math.Clamp(i % width + stepX, 0, width - 1)].Length();
    }

    /// <summary>
    /// Walks from each pixel along the slope to where the value is 0.5. Pixels come as slope and value, and leave as the
    /// edge's place and the value that was found there.
    /// </summary>
    public static void FindEdges(ReadOnlySpan<Vector3> source, int width, int height, Span<Vector3> edges)
    {
        for (int i = 0; i < source.Length; i++)
        {
            var place = new Vector2(i % width, i / width);
            float value = source[i].Z;
            for (int step = 0; step < 4; step++)
            {
                var sample = Sample(source, width, height, place);
                var slope = new Vector2(sample.X, sample.Y);
                if (slope.LengthSquared() < 0.00005f)
                {
                    (place, value) = (new Vector2(Nowhere), sample.Z);
                    break;
                }

                place += Vector2.Normalize(slope) * ((0.5f - sample.Z) * 4);
            }

            edges[i] = new Vector3(place, value);
        }
    }

    /// <summary>The distance of each pixel to the nearest place of <see cref="FindEdges"/>; 0.5 at an edge, more inside.</summary>
    public static void FindDistancesToEdges(Vector3[] edges, int width, float multiplier, float[] result) => Parallel.For(0, edges.Length, i =>
    {
        var place = new Vector2(i % width, i / width);
        float best = float.MaxValue;
        foreach (var edge in edges)
        {
            float distance = Vector2.DistanceSquared(new Vector2(edge.X, edge.Y), place);
            if (distance < best) best = distance;
        }

        result[i] = (1 + MathF.Sign(edges[i].Z - 0.5f) * MathF.Sqrt(best) * multiplier) / 2;
    });

    /// <summary>Some neighbour has the other sign.</summary>
    public static bool IsBorder(ReadOnlySpan<float> values, int width, int x, int y)
    {
        float value = values[y * width + x];
        for (int otherY = Math.Max(y - 1, 0); otherY <= Math.Min(y + 1, values.Length / width - 1); otherY++)
        {
            for (int otherX = Math.Max(x - 1, 0); otherX <= Math.Min(x + 1, width - 1); otherX++)
            {
                if (value * values[otherY * width + otherX] < 0) return true;
            }
        }

        return false;
    }

    /// <summary>Between four pixels. The picture repeats beyond its border.</summary>
    static Vector3 Sample(ReadOnlySpan<Vector3> source, int width, int height, Vector2 place)
    {
        var corner = new Vector2(MathF.Floor(place.X), MathF.Floor(place.Y));
        var part = place - corner;
        int left = Wrap((int)corner.X, width), right = (left + 1) % width;
        int row = Wrap((int)corner.Y, height) * width, next = (row + width) % (width * height);
        return Vector3.Lerp(
            Vector3.Lerp(source[row + left], source[row + right], part.X), Vector3.Lerp(source[next + left], source[next + right], part.X), part.Y);
    }

    static int Wrap(int value, int length) => (value % length + length) % length;
}
