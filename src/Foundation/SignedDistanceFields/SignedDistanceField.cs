using System.Numerics;

namespace Foundation.SignedDistanceFields;

/// <summary>
/// Steps on the way from a picture to a field that tells how far each pixel is from the nearest edge. Pictures are rows of
/// numbers, as wide as said. These are tools for making art, not for running frames.
/// </summary>
public static partial class SignedDistanceField
{
    /// <summary>
    /// Gives each cell the way to its nearest seed, as a part of the grid's diagonal, by handing ways on from neighbour to
    /// neighbour (8SSEDT). Seeds come in as zero, all others as something large.
    /// </summary>
    public static void SpreadDistances(Span<Vector2> grid, int width)
    {
        int height = grid.Length / width;
        for (int y = 0; y < height; y++)
        {
            for (int x = 0; x < width; x++) Compare(grid, width, x, y, (-1, 0), (0, -1), (-1, -1), (1, -1));
            for (int x = width - 1; x >= 0; x--) Compare(grid, width, x, y, (1, 0));
        }

        for (int y = height - 1; y >= 0; y--)
        {
            for (int x = width - 1; x >= 0; x--) Compare(grid, width, x, y, (1, 0), (0, 1), (-1, 1), (1, 1));
            for (int x = 0; x < width; x++) Compare(grid, width, x, y, (-1, 0));
        }

        float diagonal = new Vector2(width, height).Length();
        foreach (ref var cell in grid) cell /= diagonal;
    }

    public static void Lengths(ReadOnlySpan<Vector2> vectors, Span<float> result)
    {
        for (int i = 0; i < vectors.Length; i++) result[i] = vectors[i].Length();
    }

    /// <summary>
    /// Looks for the nearest pixel of the other sign, everywhere: exact and slow. The result is 0.5 at an edge and reaches 0
    /// and 1 at a distance of the diagonal divided by the factor.
    /// </summary>
    public static void FindDistances(float[] source, int width, int height, float spreadFactor, float[] result)
    {
        float scale = spreadFactor / new Vector2(width, height).Length();
        Parallel.For(0, source.Length, i =>
        {
            float value = source[i], best = 100_000;
            for (int other = 0; other < source.Length; other++)
            {
                if (value * source[other] > 0) continue;
                var way = new Vector2(ToEdge(other % width - i % width), ToEdge(other / width - i / width));
                best = MathF.Min(best, way.LengthSquared());
            }

            result[i] = Math.Clamp((MathF.Sign(value) * MathF.Sqrt(best) * scale + 1) / 2, 0, 1);
        });

        // The edge lies halfway between two pixels.
        static float ToEdge(int difference) => difference - MathF.Sign(difference) * 0.5f;
    }

    /// <summary>Keeps the shortest of a cell's way and those by way of its neighbours.</summary>
    static void Compare(Span<Vector2> grid, int width, int x, int y, params ReadOnlySpan<(int X, int Y)> neighbours)
    {
        ref var cell = ref grid[y * width + x];
        foreach (var (stepX, stepY) in neighbours)
        {
            int i = (y + stepY) * width + x + stepX;
            if (x + stepX < 0 || x + stepX >= width || i < 0 || i >= grid.Length) continue;
            var way = grid[i] + new Vector2(stepX, stepY);
            if (way.LengthSquared() < cell.LengthSquared()) cell = way;
        }
    }
}
