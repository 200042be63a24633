/*
 * Helps drawings with outlines, clipping, strokes and small effects, taking paints from Brush and
 * geometry from Shapes. Outlined, Stroke and Board lay a wider dark shape first and the coloured
 * one over it, so the dark part left showing forms the rim.
 */
using SkiaSharp;

namespace Art.Look;

/// <summary>Drawing helpers for small things: goods, figures and emblems about 100 units across.</summary>
static class Pen
{
    /// <summary>A path in SVG's notation.</summary>
    public static SKPath Svg(string outline) => SKPath.ParseSvgPathData(outline);

    public static void Outlined(SKCanvas canvas, SKPath shape, SKPaint fill, SKColor rim, float width = 3.4f)
    {
        // Rounded strokes as well as fills, so the rim reaches half of width past the shape, 1.7
        // units at the default.
        canvas.DrawPath(shape, Brush.Fill(rim).Rounded(width));
        canvas.DrawPath(shape, fill);
    }

    public static void Outlined(SKCanvas canvas, string outline, Tone tone)
    {
        using var shape = Svg(outline);
        // TightBounds follows the curve itself, not its control points, so the gradient runs from
        // corner to corner of what is seen.
        var box = shape.TightBounds;
        Outlined(canvas, shape,
            Brush.Slope(new(box.Left, box.Top), new(box.Right, box.Bottom), [tone.Light, tone.Base, tone.Deep]), tone.Dark);
    }

    public static void Inside(SKCanvas canvas, SKPath shape, Action draw)
    {
        // Save and Restore keep the clip from reaching later drawing.
        canvas.Save();
        canvas.ClipPath(shape, antialias: true);
        draw();
        canvas.Restore();
    }

    public static void Stroke(SKCanvas canvas, string outline, SKColor colour, float width, SKColor? rim = null)
    {
        using var line = Svg(outline);
        // Three units more leave 1.5 of rim on each side; without a rim colour only the line is
        // drawn.
        if (rim is { } dark) canvas.DrawPath(line, Brush.Line(dark, width + 3));
        canvas.DrawPath(line, Brush.Line(colour, width));
    }

    public static void Board(SKCanvas canvas, float x, float y, float width, float height, Tone tone, float radius = 3)
    {
        var face = Shapes.Box(x, y, width, height);
        canvas.Round(face.Grow(1.6f), radius + 1.6f, Brush.Fill(tone.Dark));
        // Base stands twice, so the middle third of the board keeps one even colour.
        canvas.Round(face, radius, Brush.Fall(face, tone.Light, tone.Base, tone.Base, tone.Deep));
    }

    public static void Ground(SKCanvas canvas, float width, float y = 42) =>
        canvas.DrawOval(0, y, width / 2, 4.5f, Brush.Soft(Palette.Ink.WithAlpha(75), 1.8f));

    public static void Sparkle(SKCanvas canvas, float x, float y, float size)
    {
        using var star = Shapes.Star(x, y, size, size * .28f, 4);
        canvas.DrawCircle(x, y, size * .7f, Brush.Soft(Palette.Sun.Light.WithAlpha(190), size * .3f));
        canvas.DrawPath(star, Brush.Fill(Palette.White));
    }

    /// <summary>Draws one half of something symmetric, and its mirror image.</summary>
    public static void BothSides(SKCanvas canvas, Action draw)
    {
        draw();
        canvas.Mirrored(draw);
    }
}
