/*
 * Draws a fairground wheel from the back forward: spokes, rims, legs, then bulbs and cabins, and
 * the hub on top. OnPier reuses Draw at a smaller scale and builds the pier in front of its feet.
 */
using Art.Look;
using SkiaSharp;
using static Art.Look.Palette;
using static Art.Look.Pen;
using static Art.Scenery.Outlines;

namespace Art.Scenery;

/// <summary>The fair's big wheel, in pixels of the design.</summary>
static class BigWheel
{
    /// <summary>Far out on a pier, whose piles meet the water at the origin.</summary>
    public static void OnPier(SKCanvas canvas)
    {
        // The feet are 450 * .6 = 270 below the hub, thus at -60, where the deck drawn last covers
        // them.
        canvas.At(0, -330, () => Draw(canvas), scale: .6f);
        for (int x = -240; x <= 240; x += 60)
        {
            canvas.DrawOval(x, 4, 26, 7, Brush.Line(White.WithAlpha(150), 4));
            canvas.Rod($"M{x} 0V-50", 11, BeachProps.Wood);
        }

        canvas.Inked(Shapes.Around(0, -54, 540, 22), 8, BeachProps.Wood, rim: 6);
    }

    /// <summary>Draws the wheel with its hub on the origin and its feet 450 below.</summary>
    public static void Draw(SKCanvas canvas)
    {
        const int Cabins = 12, Radius = 290;
        for (int i = 0; i < Cabins; i++)
            canvas.At(0, 0, () => canvas.Rod($"M0 0V{Radius}", 5, Plaster with { Dark = Grape.Dark }), i * 30);
        // The arc ends .1 beside its start, because an arc between equal points draws nothing.
        foreach (int ring in new[] { Radius, 170 }) canvas.Rod($"M0 {ring}a{ring} {ring} 0 1 0-.1 0", ring / 22f, Pink);
        canvas.Rod("M-170 450L0 0L170 450M-110 300H110", 20, Blue);
        // The 36 steps are 10 degrees apart. Every third falls on a spoke and carries a cabin,
        // which is moved but not turned, so it hangs upright.
        for (int i = 0; i < Cabins * 3; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / (Cabins * 3));
            canvas.Bulb(sin * Radius, cos * Radius, 6, Sun.Light);
            if (i % 3 != 0) continue;
            canvas.Bulb(sin * 170, cos * 170, 6, Mint.Light);
            // Twelve cabins use tones 1 to 6 of Bright twice, so opposite ones match.
            canvas.At(sin * Radius, cos * Radius, () => Cabin(canvas, Bright[i / 3 % 6 + 1]));
        }

        canvas.Puffs(Coral, (0, 0, 52));
        canvas.Inked(Shapes.Star(0, 2, 40, 19), Sun, rim: 5);
    }

    static void Cabin(SKCanvas canvas, Tone tone)
    {
        canvas.Inked(Shapes.Box(-26, 20, 52, 34), 3, Sun with { Light = White, Base = Sun.Light, Dark = tone.Dark }, rim: 6);
        canvas.Inked(Svg("M-36 24Q0-16 36 24Z"), tone, rim: 6);
        canvas.Inked(Svg("M-34 48H34Q34 80 0 80T-34 48Z"), tone, rim: 6);
    }
}
