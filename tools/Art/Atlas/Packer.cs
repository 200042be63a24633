using SkiaSharp;

namespace Art.Atlas;

/// <summary>A skyline packer: places each rectangle in the texture where the skyline is lowest.</summary>
sealed class Packer(int width, int height)
{
    readonly int[] m_skyline = new int[width];

    /// <summary>The height used so far.</summary>
    public int Used => m_skyline.Max();

    public bool TryPlace(int w, int h, out SKPointI place)
    {
        place = new(-1, height);
        for (int x = 0; x + w <= width; x++)
        {
            int y = Top(x, w);
            if (y + h <= height && y < place.Y) place = new(x, y);
        }
        if (place.X < 0) return false;
        m_skyline.AsSpan(place.X, w).Fill(place.Y + h);
        return true;
    }

    int Top(int x, int w)
    {
        int top = 0;
        foreach (int y in m_skyline.AsSpan(x, w)) top = Math.Max(top, y);
        return top;
    }
}
