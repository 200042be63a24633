using System.Numerics;
using Engine.Drawing;
using SkiaSharp;

namespace Engine.UI.Painting;

/// <summary>Samples a sprite's opacity at a point, for hit tests that follow its shape.</summary>
static class SpriteOpacity
{
    /// <summary>Kept this many times smaller than the picture: a finger isn't exact.</summary>
    const int Reduction = 4;

    static readonly Dictionary<Texture, (int Width, byte[] Alpha)> s_textures = [];

    /// <summary>The point is a share of the sprite's size. Pictures that weren't loaded from a file count as opaque.</summary>
    public static float At(Sprite sprite, Vector2 share)
    {
        if (!s_textures.TryGetValue(sprite.Texture, out var picture)) s_textures[sprite.Texture] = picture = Read(sprite.Texture);
        if (picture.Width == 0) return 1;
        var place = sprite.Area.At(Vector2.Clamp(share, Vector2.Zero, new Vector2(0.999f))) / Reduction;
        return picture.Alpha[(int)place.Y * picture.Width + (int)place.X] / 255f;
    }

    static (int Width, byte[] Alpha) Read(Texture texture)
    {
        using var codec = PictureFile.Open(texture.Name + ".png");
        if (codec == null) return default;
        using var bitmap = SKBitmap.Decode(codec);
        int width = (texture.Width + Reduction - 1) / Reduction, height = (texture.Height + Reduction - 1) / Reduction;
        byte[] alpha = new byte[width * height];
        for (int y = 0; y < height; y++)
        {
            for (int x = 0; x < width; x++)
                alpha[y * width + x] =
                    bitmap.GetPixel(x * Reduction, texture.Height - 1 - Math.Min(y * Reduction, texture.Height - 1)).Alpha;
        }

        return (width, alpha);
    }
}
