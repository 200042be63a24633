using SkiaSharp;

namespace Engine.Drawing;

/// <summary>Screenshots of the window's last drawn frame.</summary>
public static unsafe class Screenshot
{
    /// <summary>The window's picture, or a render target's; null without a display.</summary>
    public static SKBitmap? Take(RenderTarget? source = null)
    {
        if (GraphicsDevice.Current is not { } device) return null;
        var alpha = source == null ? SKAlphaType.Opaque : SKAlphaType.Premul;
        source ??= device.Window;
        var info = new SKImageInfo(source.Width, source.Height, SKColorType.Rgba8888, alpha);
        byte[] pixels = source.ReadPixels();
        var bitmap = new SKBitmap(info);
        for (int y = 0; y < info.Height; y++)
            pixels.AsSpan((info.Height - 1 - y) * info.RowBytes, info.RowBytes)
                .CopyTo(new Span<byte>((byte*)bitmap.GetPixels() + y * bitmap.RowBytes, info.RowBytes));
        return bitmap;
    }

    /// <summary>Writes the window's picture as a PNG file. False without a display.</summary>
    public static bool Save(string file)
    {
        using var bitmap = Take();
        if (bitmap == null) return false;
        // Fast rather than small.
        using var pixels = bitmap.PeekPixels();
        using var data = pixels.Encode(new SKPngEncoderOptions(SKPngEncoderFilterFlags.Sub, zLibLevel: 1))!;
        File.WriteAllBytes(file, data.ToArray());
        return true;
    }
}
