using Engine.Content;
using Engine.Logging;
using SkiaSharp;

namespace Engine.Drawing;

/// <summary>Decodes images into the textures' format: four bytes a pixel, premultiplied, the lowest row first.</summary>
static unsafe class PictureFile
{
    /// <summary>
    /// The coarsest mip level: an eighth of the picture's size. The sprites of an atlas lie far enough apart for that; in smaller
    /// ones neighbours would blend, and lines of their colours appear at the edges of small sprites.
    /// </summary>
    internal const int CoarsestLevel = 3;

    /// <summary>Null if the file can't be read, or is no picture.</summary>
    public static SKCodec? Open(string file)
    {
        // Left to open the file itself, the decoder fails on very long paths, and when another program holds it for a moment.
        try { return SKCodec.Create(ContentFiles.Open(file)); }
        catch (IOException) { return null; }
    }

    /// <summary>A damaged image decodes as transparent.</summary>
    public static SKBitmap Read(string file)
    {
        using var codec = Open(file) ?? throw new IOException($"content/{file} can't be read.");
        var info = new SKImageInfo(codec.Info.Width, codec.Info.Height, SKColorType.Rgba8888, SKAlphaType.Premul);
        var picture = new SKBitmap(info);
        if (codec.GetPixels(info, picture.GetPixels()) != SKCodecResult.Success)
        {
            EngineLog.Error($"content/{file} is damaged.");
            picture.Erase(SKColors.Empty);
        }

        Flip(picture);
        return picture;
    }

    /// <summary>Decodes the image and builds its mipmaps, on a worker so that no frame is held up.</summary>
    /// <param name="isHalved">Leaves out the finest level, the image itself.</param>
    public static SKBitmap[] ReadLevels(string file, bool isHalved)
    {
        var levels = new List<SKBitmap> { Read(file) };
        for (var last = levels[0]; levels.Count <= CoarsestLevel && last.Width + last.Height > 2; last = levels[^1])
        {
            var smaller = new SKBitmap(last.Info.WithSize(Math.Max(last.Width / 2, 1), Math.Max(last.Height / 2, 1)));
            last.ScalePixels(smaller, new SKSamplingOptions(SKFilterMode.Linear));
            levels.Add(smaller);
        }

        if (isHalved && levels.Count > 1)
        {
            levels[0].Dispose();
            levels.RemoveAt(0);
        }

        return [.. levels];
    }

    static void Flip(SKBitmap picture)
    {
        int size = picture.RowBytes;
        byte* first = (byte*)picture.GetPixels();
        byte[] row = new byte[size];
        for (int upper = 0, lower = picture.Height - 1; upper < lower; upper++, lower--)
        {
            Span<byte> a = new(first + upper * size, size), b = new(first + lower * size, size);
            a.CopyTo(row);
            b.CopyTo(a);
            row.CopyTo(b);
        }
    }
}
