/*
 * Draws hearts and the infinity sign as outlines stroked wide for the rim and then covered by a
 * brighter layer. Broken and Endless start from Heart, so a change to it shows in them too, while
 * Empty repeats its outline in grey. Crack and the longer Infinity let the caller choose the rim.
 */
using Art.Look;
using SkiaSharp;
using static Art.Look.Pen;

namespace Art.Icons;

/// <summary>Lives, and the infinity sign.</summary>
static class Hearts
{
    static readonly SKColor s_rim = Palette.Rgb(0x8E1136);

    public static void Heart(SKCanvas canvas)
    {
        using var heart = Shapes.Heart(0, 0, 92);
        // Half of the 9 units of stroke lies inside the outline and is hidden by the fill, which
        // leaves a rim of 4.5.
        canvas.DrawPath(heart, Brush.Line(s_rim, 9));
        canvas.DrawPath(heart, Brush.Fall(-41, 42, Palette.Rgb(0xFF8A8F), Palette.Rgb(0xF93A5C), Palette.Rgb(0xD31A4B)));
        canvas.DrawArc(Shapes.Box(-38, -30, 28, 28), 175, 85, false, Brush.Line(Palette.White.WithAlpha(200), 7));
    }

    public static void Empty(SKCanvas canvas)
    {
        using var heart = Shapes.Heart(0, 0, 92);
        canvas.DrawPath(heart, Brush.Line(Palette.Grey.Dark, 9));
        canvas.DrawPath(heart, Brush.Fall(-41, 42, Palette.Grey.Light, Palette.Grey.Base, Palette.Grey.Deep));
    }

    public static void Broken(SKCanvas canvas)
    {
        Heart(canvas);
        Crack(canvas, s_rim);
    }

    public static void Crack(SKCanvas canvas, SKColor rim)
    {
        using var crack = Svg("M-1 -22 L-10 -6 L8 6 L-4 20 L1 40");
        canvas.DrawPath(crack, Brush.Line(rim, 13));
        canvas.DrawPath(crack, Brush.Line(Palette.Rgb(0xFFE3E6), 5));
    }

    public static void Endless(SKCanvas canvas)
    {
        canvas.At(0, -5, () => Heart(canvas), scale: .94f);
        canvas.Part(0, 29, 56, Infinity);
    }

    public static void Infinity(SKCanvas canvas) => Infinity(canvas, Palette.Ink, Palette.Rgb(0xFFF3A0));

    public static void Infinity(SKCanvas canvas, SKColor rim, SKColor line)
    {
        using var loop = Svg("M0 0 C15 -29 42 -29 42 0 C42 29 15 29 0 0 C-15 -29 -42 -29 -42 0 C-42 29 -15 29 0 0 Z");
        // Both strokes follow one path, so (25 - 13) / 2 = 6 units of rim stay on each side.
        canvas.DrawPath(loop, Brush.Line(rim, 25));
        canvas.DrawPath(loop, Brush.Line(line, 13));
    }
}
