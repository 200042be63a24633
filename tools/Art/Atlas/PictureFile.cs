using SkiaSharp;

namespace Art.Atlas;

/// <summary>Writes PNG files under content/; paths are without extension.</summary>
static class PictureFile
{
    /// <summary>
    /// Two pictures with a smaller sum of squared differences look the same. Rounding on another processor has come to 5,000, and a
    /// highlight that moves by a third of a pixel to 49,000.
    /// </summary>
    const double Invisible = 10_000;

    /// <summary>Writes a picture as a file of its own, cropped to its body.</summary>
    public static void Write(string path, Picture picture)
    {
        using var pixels = Draw(picture, picture.Scale);
        Write(path, pixels);
    }

    /// <param name="scale">Pixels for each pixel of the design.</param>
    public static SKBitmap Draw(Picture picture, float scale)
    {
        var pixels = new SKBitmap(new SKImageInfo(
            (int)(picture.Width * scale), (int)(picture.Height * scale), SKColorType.Rgba8888, SKAlphaType.Premul));
        using var canvas = new SKCanvas(pixels);
        canvas.Clear();
        canvas.Scale(scale);
        picture.Draw(canvas, picture.Body);
        return pixels;
    }

    /// <summary>Leaves a file alone that looks the same already.</summary>
    public static void Write(string path, SKBitmap picture)
    {
        string file = Path.Combine(Folders.Content, path + ".png");
        if (LooksLike(file, picture))
        {
            Console.WriteLine($"{path}: looks the same");
            return;
        }

        using var pixels = picture.PeekPixels();
        using var png = pixels.Encode(new SKPngEncoderOptions(SKPngEncoderFilterFlags.AllFilters, 9))
            ?? throw new InvalidOperationException($"{path} cannot be written as PNG.");
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        File.WriteAllBytes(file, png.ToArray());
        Console.WriteLine($"{path}: {picture.Width}x{picture.Height}, {png.Size / 1024} KB");
    }

    static bool LooksLike(string file, SKBitmap picture)
    {
        // Null without a file, or when its size has changed.
        using var old = SKBitmap.Decode(file, picture.Info);
        return old != null && old.Bytes.Zip(picture.Bytes).Sum(pair => Math.Pow(pair.First - pair.Second, 2)) < Invisible;
    }
}
