using SkiaSharp;

namespace Art.Atlas;

/// <summary>Edge bleeding: keeps texture filtering from blending neighbours or black into a sprite's edge.</summary>
static class Bleed
{
    /// <summary>Copies a sprite and repeats its outermost pixels until they fill its cell.</summary>
    public static void Copy(SKBitmap sprite, SKBitmap texture, SKPointI place, SKRectI cell)
    {
        var from = Pixels(sprite);
        var to = Pixels(texture);
        for (int y = cell.Top; y < cell.Bottom; y++)
        {
            int row = Math.Clamp(y - place.Y, 0, sprite.Height - 1) * sprite.Width;
            for (int x = cell.Left; x < cell.Right; x++)
                to[y * texture.Width + x] = from[row + Math.Clamp(x - place.X, 0, sprite.Width - 1)];
        }
    }

    /// <summary>
    /// Gives transparent pixels the colour of their painted neighbours: straight alpha would blend towards black.
    /// </summary>
    public static void Colour(SKBitmap texture)
    {
        var pixels = Pixels(texture);
        var before = pixels.ToArray();
        for (int y = 1; y < texture.Height - 1; y++)
        {
            for (int x = 1; x < texture.Width - 1; x++)
            {
                int at = y * texture.Width + x;
                if (before[at] >> 24 == 0) pixels[at] = Neighbour(before, at, texture.Width) & 0x00FFFFFF;
            }
        }
    }

    static uint Neighbour(uint[] pixels, int at, int width)
    {
        uint strongest = 0;
        for (int row = -width; row <= width; row += width)
        {
            for (int side = -1; side <= 1; side++)
            {
                uint pixel = pixels[at + row + side];
                if (pixel >> 24 > strongest >> 24) strongest = pixel;
            }
        }
        return strongest;
    }

    static Span<uint> Pixels(SKBitmap bitmap) =>
        System.Runtime.InteropServices.MemoryMarshal.Cast<byte, uint>(bitmap.GetPixelSpan());
}
