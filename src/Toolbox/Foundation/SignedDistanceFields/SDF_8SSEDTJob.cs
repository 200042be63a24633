using System.Numerics;

namespace Foundation.SignedDistanceFields;

/// <summary>
/// Gives each cell the vector to its nearest seed, as a fraction of the grid's diagonal, by propagating vectors from neighbour to
/// neighbour. Seeds come in as zero, all others as something large.
/// </summary>
public readonly record struct SDF_8SSEDTJob(Vector2[] Grid, int Width)
{
    public void Execute()
    {
        int height = Grid.Length / Width;
        for (int y = 0; y < height; y++)
        {
            for (int x = 0; x < Width; x++) Compare(x, y, (-1, 0), (0, -1), (-1, -1), (1, -1));
            for (int x = Width - 1; x >= 0; x--) Compare(x, y, (1, 0));
        }

        for (int y = height - 1; y >= 0; y--)
        {
            for (int x = Width - 1; x >= 0; x--) Compare(x, y, (1, 0), (0, 1), (-1, 1), (1, 1));
            for (int x = 0; x < Width; x++) Compare(x, y, (-1, 0));
        }

        float diagonal = new Vector2(Width, height).Length();
        foreach (ref var cell in Grid.AsSpan()) cell /= diagonal;
    }

    /// <summary>Keeps the shortest of a cell's own offset and the offsets through its neighbours.</summary>
    void Compare(int x, int y, params ReadOnlySpan<(int X, int Y)> neighbours)
    {
        ref var cell = ref Grid[y * Width + x];
        foreach (var (stepX, stepY) in neighbours)
        {
            int i = (y + stepY) * Width + x + stepX;
            if (x + stepX < 0 || x + stepX >= Width || i < 0 || i >= Grid.Length) continue;
            var way = Grid[i] + new Vector2(stepX, stepY);
            if (way.LengthSquared() < cell.LengthSquared()) cell = way;
        }
    }
}
