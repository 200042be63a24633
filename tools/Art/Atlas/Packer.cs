using SkiaSharp;

namespace Art.Atlas;

/// <summary>A skyline packer: places each rectangle where the skyline is lowest. Textures may be of any height.</summary>
sealed class Packer(int width)
{
    readonly int[] m_skyline = new int[width];

    /// <summary>The height used so far.</summary>
    public int Used => m_skyline.Max();

    public bool TryPlace(SKSizeI size, out SKPointI place)
    {
        place = new(-1, int.MaxValue);
        for (int x = 0; x + size.Width <= width; x++)
        {
            int y = Top(x, size.Width);
            if (y < place.Y) place = new(x, y);
        }
        if (place.X < 0) return false;
        m_skyline.AsSpan(place.X, size.Width).Fill(place.Y + size.Height);
        return true;
    }

    int Top(int x, int w)
    {
        int top = 0;
        foreach (int y in m_skyline.AsSpan(x, w)) top = Math.Max(top, y);
        return top;
    }
}
