namespace Foundation.SignedDistanceFields;

/// <summary>Marks the pixels that lie next to an edge.</summary>
public readonly record struct SDF_BorderGenJob(IReadOnlyList<float> Alphas, int Width, int Height)
{
    /// <summary>Some neighbour's sign is not that of the value.</summary>
    public bool IsBorder(int y, int x, float value)
    {
        for (int otherY = Math.Max(y - 1, 0); otherY <= Math.Min(y + 1, Height - 1); otherY++)
        {
            for (int otherX = Math.Max(x - 1, 0); otherX <= Math.Min(x + 1, Width - 1); otherX++)
            {
                if ((otherX != x || otherY != y) && value * Alphas[otherY * Width + otherX] < 0) return true;
            }
        }

        return false;
    }
}
