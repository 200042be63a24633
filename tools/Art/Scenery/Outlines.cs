using Art.Look;
using SkiaSharp;
using static Art.Look.Palette;
using static Art.Look.Pen;

namespace Art.Scenery;

/// <summary>Shapes with the dark rim that all props have.</summary>
static class Outlines
{
    public static readonly Tone Plaster = new("plaster", 0xFFFFFF, 0xFFF1D3, 0xE8D3A8, 0x8A6A3A);

    /// <summary>A closed figure from pairs of x and y.</summary>
    public static SKPath Figure(params float[] xy) =>
        Shapes.Polygon([.. xy.Chunk(2).Select(pair => new SKPoint(pair[0], pair[1]))]);

    /// <param name="pattern">Paints on the shape, and is cut off at its edge.</param>
    public static void Inked(this SKCanvas canvas, SKPath shape, Tone tone, Action? pattern = null, float rim = 8)
    {
        var area = shape.Bounds;
        canvas.DrawPath(shape, Brush.Line(tone.Dark, rim));
        canvas.DrawPath(shape, Brush.Slope(
            new(area.Left, area.Top), new(area.MidX + area.Width / 4, area.Bottom),
                [tone.Light, tone.Base, Mix(tone.Base, tone.Deep, .6f)]));
        canvas.Save();
        canvas.ClipPath(shape, antialias: true);
        pattern?.Invoke();
        canvas.Restore();
    }

    public static void Inked(this SKCanvas canvas, SKRect box, float radius, Tone tone, Action? pattern = null, float rim = 8)
    {
        using var outline = new SKPathBuilder();
        outline.AddRoundRect(box, radius, radius);
        canvas.Inked(outline.Detach(), tone, pattern, rim);
    }

    /// <summary>A pole, rail or rope along a path.</summary>
    public static void Rod(this SKCanvas canvas, string path, float width, Tone tone)
    {
        using var line = Svg(path);
        canvas.DrawPath(line, Brush.Line(tone.Dark, width + 7));
        canvas.DrawPath(line, Brush.Line(tone.Base, width));
        canvas.At(-width / 6, -width / 6, () => canvas.DrawPath(line, Brush.Line(tone.Light, width / 2.6f)));
    }

    /// <summary>Balls that melt into one body, such as the crown of a tree.</summary>
    public static void Puffs(this SKCanvas canvas, Tone tone, params (float X, float Y, float Radius)[] puffs)
    {
        foreach (var (x, y, radius) in puffs) canvas.DrawCircle(x, y, radius + 4, Brush.Fill(tone.Dark));
        foreach (var (x, y, radius) in puffs)
        {
            canvas.DrawCircle(x, y, radius,
                Brush.Radial(x - radius * .35f, y - radius * .5f, radius * 1.6f, [tone.Light, tone.Base, tone.Deep]));
        }
    }
}
