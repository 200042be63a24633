using System.Numerics;
using System.Runtime.InteropServices;
using Engine.Maths;

namespace Engine.Drawing;

/// <summary>A copy of a sprite's pixels in main memory. Empty for a texture that came from no file.</summary>
sealed class SpritePixels
{
    readonly uint[] m_pixels = [];
    readonly int m_width, m_height;

    public SpritePixels(Sprite sprite)
    {
        Sprite = sprite;
        if (sprite.Texture.ReadPixels() is not { } bytes) return;
        var (area, stride) = (sprite.Area, sprite.Texture.Width);
        (m_width, m_height) = ((int)area.Width, (int)area.Height);
        m_pixels = new uint[m_width * m_height];
        var texels = MemoryMarshal.Cast<byte, uint>(bytes.AsSpan());
        for (int y = 0; y < m_height; y++)
            texels.Slice(((int)area.Y + y) * stride + (int)area.X, m_width).CopyTo(m_pixels.AsSpan(y * m_width));
    }

    public Sprite Sprite { get; }

    public bool IsEmpty => m_pixels.Length == 0;

    /// <summary>The colour, not premultiplied.</summary>
    /// <param name="share">From (0, 0) at the lower left to (1, 1); beyond that the edge goes on.</param>
    public Color At(Vector2 share, bool isBilinear = false)
    {
        var place = share * new Vector2(m_width, m_height);
        var pixel = isBilinear ? Blend(place - new Vector2(0.5f)) : PixelAt((int)place.X, (int)place.Y);
        return pixel.A > 0 ? (pixel * (1 / pixel.A)).WithAlpha(pixel.A) : Color.Clear;
    }

    Color Blend(Vector2 place)
    {
        int x = (int)MathF.Floor(place.X), y = (int)MathF.Floor(place.Y);
        return Color.Lerp(Row(y), Row(y + 1), place.Y - y);

        Color Row(int row) => Color.Lerp(PixelAt(x, row), PixelAt(x + 1, row), place.X - x);
    }

    Color PixelAt(int x, int y) =>
        Color.FromRgba32(m_pixels[Math.Clamp(y, 0, m_height - 1) * m_width + Math.Clamp(x, 0, m_width - 1)]);
}
