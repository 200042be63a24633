using SkiaSharp;

namespace Art.Look;

/// <summary>The paints of our style. They are left to the garbage collector: the tool runs for seconds.</summary>
static class Brush
{
    public static SKPaint Fill(SKColor colour) => new() { IsAntialias = true, Color = colour };

    public static SKPaint Line(SKColor colour, float width) => Fill(colour).AsLine(width);

    public static SKPaint AsLine(this SKPaint paint, float width)
    {
        paint.Style = SKPaintStyle.Stroke;
        paint.StrokeWidth = width;
        paint.StrokeJoin = SKStrokeJoin.Round;
        paint.StrokeCap = SKStrokeCap.Round;
        return paint;
    }

    /// <summary>Fills and widens a shape at once, which rounds its corners.</summary>
    public static SKPaint Rounded(this SKPaint paint, float width)
    {
        paint.AsLine(width).Style = SKPaintStyle.StrokeAndFill;
        return paint;
    }

    /// <summary>A vertical gradient of evenly spaced colours.</summary>
    public static SKPaint Fall(float top, float foot, params SKColor[] colours) => Slope(new(0, top), new(0, foot), colours);

    public static SKPaint Fall(SKRect face, params SKColor[] colours) => Fall(face.Top, face.Bottom, colours);

    public static SKPaint Slope(SKPoint from, SKPoint to, SKColor[] colours, float[]? stops = null) =>
        Shaded(SKShader.CreateLinearGradient(from, to, colours, stops, SKShaderTileMode.Clamp));

    public static SKPaint Radial(float x, float y, float radius, SKColor[] colours, float[]? stops = null) =>
        Shaded(SKShader.CreateRadialGradient(new(x, y), radius, colours, stops, SKShaderTileMode.Clamp));

    public static SKPaint Soft(SKColor colour, float sigma)
    {
        var paint = Fill(colour);
        paint.MaskFilter = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, sigma);
        return paint;
    }

    static SKPaint Shaded(SKShader shader) => new() { IsAntialias = true, Shader = shader };
}
