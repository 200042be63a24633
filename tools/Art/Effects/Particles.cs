/*
 * Lists the particle pictures, each a name, a size and a callback that draws around the origin in
 * units that don't depend on the size. Make turns size into scale: 64 gives .6, so 100 units cover
 * 60 pixels and 2 stay free on each side. The callbacks build their own paths and brushes whenever
 * they run, which matters because SpriteAtlas makes its sprites in parallel. Pieces and Puffs go
 * through Make as well, so a change to its scale resizes their pictures too.
 */
using Art.Atlas;
using Art.Look;
using SkiaSharp;
using static Art.Look.Pen;

namespace Art.Effects;

/// <summary>What bursts, flies and fades. White unless it has a colour of its own, so that an effect can tint it.</summary>
static class Particles
{
    /// <summary>
    /// White even at zero alpha, so that a gradient towards it only fades and doesn't darken on the
    /// way.
    /// </summary>
    static readonly SKColor s_clear = Palette.White.WithAlpha(0);

    public static IEnumerable<Picture> All() =>
    [
        Make("dot", 64, canvas => Disc(canvas, 50, Palette.White, s_clear)),
        Make("dot-bright", 64, canvas => Disc(canvas, 50, Palette.White, Palette.White, Palette.White.WithAlpha(90), s_clear)),
        Make("star", 96, canvas => canvas.DrawPath(Shapes.Star(0, 2, 38, 20), Brush.Fill(Palette.White).Rounded(12))),
        Make("spark", 96, canvas => canvas.DrawPath(Svg(Spark), Brush.Fill(Palette.White))),
        Make("flare", 128, Flare),
        Make("streak", 128, canvas => canvas.DrawPath(Svg("M-50 0 Q20 -9 50 0 Q20 9 -50 0 Z"),
            Brush.Slope(new(-50, 0), new(40, 0), [s_clear, Palette.White]))),
        Make("ring", 256, canvas => canvas.DrawCircle(0, 0, 44, Brush.Soft(Palette.White, 1.6f).AsLine(5))),
        Make("ring-soft", 256, canvas => Disc(canvas, 50, s_clear, s_clear, s_clear, Palette.White.WithAlpha(170), s_clear)),
        Make("bubble", 96, Bubble),
        Make("drop", 64, canvas => Drop(canvas, "M0 -44 C10 -16 28 -4 28 16 A28 28 0 0 1 -28 16 C-28 -4 -10 -16 0 -44 Z")),
        Make("splat", 128, canvas => Drop(canvas, Splat)),
        Make("bolt", 128, canvas => Glowing(canvas, "M-12 -48 L8 -16 L-8 -8 L12 48")),
        Make("crescent", 128, canvas => canvas.DrawPath(
            Svg("M-44 14 A46 46 0 0 1 44 14 A60 60 0 0 0 -44 14 Z"),
            Brush.Fall(-36, 14, Palette.White, Palette.White.WithAlpha(60)))),
    ];

    const string Spark = "M0 -50 Q5 -5 50 0 Q5 5 0 50 Q-5 5 -50 0 Q-5 -5 0 -50 Z";

    const string Splat = "M-8 -30 C-4 -48 10 -46 10 -30 C12 -20 20 -22 28 -30 C38 -38 48 -26 38 -18 C28 -10 28 -4 36 4 "
        + "C48 14 38 28 26 20 C16 14 12 20 12 32 C12 48 -6 48 -6 32 C-8 20 -14 18 -24 26 C-38 34 -46 20 -34 10 "
        + "C-26 4 -28 -4 -38 -8 C-50 -14 -42 -30 -30 -24 C-18 -18 -10 -20 -8 -30 Z";

    /// <summary>A particle in a space 100 across around the origin, with clear pixels around it.</summary>
    public static Picture Make(string name, float size, Action<SKCanvas> draw) =>
        Picture.Centred(name, size, size, draw, scale: (size - 4) / 100);

    /// <summary>
    /// Colours run from the centre to the rim. Repeating one holds it for longer: ring-soft starts
    /// with three clear ones to keep its middle empty.
    /// </summary>
    static void Disc(SKCanvas canvas, float radius, params SKColor[] colours) =>
        canvas.DrawCircle(0, 0, radius, Brush.Radial(0, 0, radius, colours));

    static void Flare(SKCanvas canvas)
    {
        Disc(canvas, 26, Palette.White, Palette.White.WithAlpha(120), s_clear);
        // Each oval crosses the centre and so makes two rays: four turns give eight, the upright
        // and level ones 50 long, the diagonal ones 30.
        foreach (var (length, turn) in new[] { (50f, 0f), (50f, 90f), (30f, 45f), (30f, 135f) })
        {
            canvas.At(0, 0, () => canvas.DrawOval(0, 0, length, 2.4f,
                Brush.Radial(0, 0, length, [Palette.White, Palette.White.WithAlpha(140), s_clear])), turn);
        }
    }

    static void Bubble(SKCanvas canvas)
    {
        Disc(canvas, 46, s_clear, s_clear, Palette.White.WithAlpha(90));
        // Centred on 45 and 4 wide, the rim reaches 47 and stays within the 50 units that the
        // picture has on each side.
        canvas.DrawCircle(0, 0, 45, Brush.Line(Palette.White.WithAlpha(220), 4));
        // Angles run clockwise from the right, so 195 to 245 puts the gleam at the upper left.
        canvas.DrawArc(new(-33, -33, 33, 33), 195, 50, false, Brush.Line(Palette.White, 7));
    }

    static void Drop(SKCanvas canvas, string outline)
    {
        using var drop = Svg(outline);
        canvas.DrawPath(drop, Brush.Fall(-48, 48, Palette.White, Palette.Rgb(0xCBD6EA)));
        // The gleam has a fixed place, so any outline passed in must cover the spot around -9, 4.
        canvas.DrawOval(-9, 4, 5, 9, Brush.Fill(Palette.White));
    }

    static void Glowing(SKCanvas canvas, string line)
    {
        using var path = Svg(line);
        // The wide soft line comes first, as the glow would otherwise veil the sharp core.
        canvas.DrawPath(path, Brush.Soft(Palette.White.WithAlpha(170), 4).AsLine(12));
        canvas.DrawPath(path, Brush.Line(Palette.White, 6));
    }
}
