/*
 * Draws one picture, a small sand island with towel, parasol, gift, drink and crab. Spot works
 * round its own origin in small units, and Sprites moves and enlarges it by 4.4, so every number
 * in Spot grows by that much.
 */
using Art.Atlas;
using Art.Icons;
using Art.Look;
using SkiaSharp;
using static Art.Look.Palette;
using static Art.Look.Pen;

namespace Art.Features;

/// <summary>Saved Your Spot: a towel under a parasol, with a gift on it and a crab that has kept watch.</summary>
sealed class WelcomeBack : FeatureArt
{
    const string Towel = "M-24 14 H38 L52 30 H-38Z",
        Canopy = "M-46 0 C-40 -32 40 -32 46 0 Q34 -5 24 1 Q12 -5 0 1 Q-12 -5 -24 1 Q-34 -5 -46 0Z";

    protected override IEnumerable<Picture> Sprites() =>
        [new("spot", 720, 440, (canvas, body) => canvas.At(body.MidX, 240, () => Spot(canvas), scale: 4.4f)) { Scale = 2 }];

    static void Spot(SKCanvas canvas)
    {
        // Water, foam and sand are three shrinking ovals; each covers the middle of the last and
        // leaves a ring.
        canvas.DrawOval(0, 26, 80, 19, Brush.Fall(8, 44, Blue.Light, Blue.Base));
        canvas.DrawOval(0, 24, 75, 17.5f, Brush.Fill(White));
        canvas.DrawOval(0, 22, 72, 17, Brush.Fall(5, 39, Rgb(0xFFF3C9), Rgb(0xEFC573)));
        Striped(canvas, Towel, Mint, "M-12 12 L-21 32 M7 12 V32 M26 12 L35 32");
        // Pole and canopy share one origin, so they tilt together; the canopy comes second and
        // hides the pole's top.
        canvas.At(-24, -26, () =>
        {
            Stroke(canvas, "M0 -25 V42", Seaside.Wood.Light, 2.6f, Seaside.Wood.Dark);
            Striped(canvas, Canopy, Pink, "M0 -27 Q-26 -20 -33 4 M0 -27 V4 M0 -27 Q26 -20 33 4");
        }, turn: -10);
        canvas.Part(10, 6, 38, c => Emoji.Draw(c, "wrapped-gift"), 4);
        canvas.Part(54, 8, 28, c => Emoji.Draw(c, "tropical-drink"));
        canvas.Part(-48, 16, 26, c => Emoji.Draw(c, "crab"), -8);
        foreach (var (x, y, size) in new[] { (38, -22, 6), (56, -34, 4), (28, -40, 3) }) Sparkle(canvas, x, y, size);
    }

    /// <summary>
    /// The stripes may overrun the outline, as the towel's do from 12 to 32, because they are
    /// clipped to it.
    /// </summary>
    static void Striped(SKCanvas canvas, string outline, Tone tone, string stripes)
    {
        Outlined(canvas, outline, tone);
        using var shape = Svg(outline);
        Inside(canvas, shape, () => Stroke(canvas, stripes, White.WithAlpha(230), 8));
    }
}
