using Engine.Maths;
using SkiaSharp;

namespace Engine.UI.Fonts;

/// <summary>Measures the characters of a font file and makes their distance fields.</summary>
sealed class GlyphPainter
{
    const int Scale = DistanceField.EmSize * DistanceField.Oversampling;

    readonly SKFont m_font;

    public GlyphPainter(byte[] file)
    {
        var typeface = SKTypeface.FromData(SKData.CreateCopy(file)) ?? throw new InvalidDataException("This is not a font.");
        m_font = new SKFont(typeface, Scale) { Hinting = SKFontHinting.None, Subpixel = true };
    }

    public float CapHeight => m_font.Metrics.CapHeight / Scale;

    public bool Has(int codePoint) => m_font.ContainsGlyph(codePoint);

    /// <summary>The glyph, without a place on a page, and its field with the lowest row first.</summary>
    public (Glyph Glyph, byte[] Field) Paint(int codePoint)
    {
        ushort id = m_font.GetGlyph(codePoint);
        Span<float> advances = stackalloc float[1];
        Span<SKRect> bounds = stackalloc SKRect[1];
        m_font.GetGlyphWidths([id], advances, bounds);
        float advance = advances[0] / Scale;
        var ink = bounds[0];
        using var path = m_font.GetGlyphPath(id);
        if (path == null || ink.Width <= 0 || ink.Height <= 0) return (new Glyph(advance, default, default, default), []);

        int left = Floor(ink.Left) - DistanceField.Reach, right = Ceiling(ink.Right) + DistanceField.Reach;
        int bottom = Floor(-ink.Bottom) - DistanceField.Reach, top = Ceiling(-ink.Top) + DistanceField.Reach;
        int width = right - left, height = top - bottom;
        const float Em = DistanceField.EmSize;
        var glyph = new Glyph(
            advance,
            new Area(ink.Left / Scale, -ink.Bottom / Scale, ink.Width / Scale, ink.Height / Scale),
            new Area(left / Em, bottom / Em, width / Em, height / Em),
            new Area(0, 0, width, height));
        byte[] field = DistanceField.Make(Draw(path, left, bottom, width, height), width, height);
        Counters.MakeShallow(field, width, height);
        return (glyph, field);
    }

    /// <summary>The shape's opacity, upside down so that the lowest row comes first.</summary>
    static ReadOnlySpan<byte> Draw(SKPath path, int left, int bottom, int width, int height)
    {
        const int Large = DistanceField.Oversampling;
        var info = new SKImageInfo(width * Large, height * Large, SKColorType.Alpha8, SKAlphaType.Premul);
        byte[] pixels = new byte[info.Width * info.Height];
        using var bitmap = new SKBitmap(info);
        using var canvas = new SKCanvas(bitmap);
        using var paint = new SKPaint { IsAntialias = true, Color = SKColors.White };
        canvas.Scale(1, -1);
        canvas.Translate(-left * Large, bottom * Large);
        canvas.DrawPath(path, paint);
        canvas.Flush();
        var drawn = bitmap.GetPixelSpan();
        for (int y = 0; y < info.Height; y++) drawn.Slice(y * bitmap.RowBytes, info.Width).CopyTo(pixels.AsSpan(y * info.Width));
        return pixels;
    }

    static int Floor(float length) => (int)MathF.Floor(length / DistanceField.Oversampling);

    static int Ceiling(float length) => (int)MathF.Ceiling(length / DistanceField.Oversampling);
}
