using SkiaSharp;

namespace Art.Atlas;

/// <summary>Writes PNG files under content/; paths are without extension.</summary>
static class PictureFile
{
    /// <summary>Writes a picture as a file of its own, cropped to its body.</summary>
    public static void Write(string path, Picture picture)
    {
        var size = new SKImageInfo(
            (int)(picture.Width * picture.Scale), (int)(picture.Height * picture.Scale), SKColorType.Rgba8888, SKAlphaType.Premul);
        using var pixels = new SKBitmap(size);
        using (var canvas = new SKCanvas(pixels))
        {
            canvas.Clear();
            canvas.Scale(picture.Scale);
            picture.Draw(canvas, picture.Body);
        }

        Write(path, pixels);
    }

    public static void Write(string path, SKBitmap picture)
    {
        using var pixels = picture.PeekPixels();
        using var png = pixels.Encode(new SKPngEncoderOptions(SKPngEncoderFilterFlags.AllFilters, 9))
            ?? throw new InvalidOperationException($"{path} cannot be written as PNG.");
        string file = Path.Combine(Folders.Content, path + ".png");
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        File.WriteAllBytes(file, png.ToArray());
        Console.WriteLine($"{path}: {picture.Width}x{picture.Height}, {png.Size / 1024} KB");
    }
}
