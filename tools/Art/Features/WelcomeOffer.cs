/*
 * Draws a low-tide backdrop, a sieve full of finds, a framed shore and a small heap of sand.
 * Sprites moves Sieve and the heap to their places and enlarges them, so both are drawn in small
 * units round their own origin, while Shore uses the picture's own coordinates. Every scene is
 * painted from back to front, so the order of the calls decides what covers what.
 */
using Art.Atlas;
using Art.Icons;
using Art.Look;
using Art.Scenery;
using SkiaSharp;
using static Art.Features.Shop;
using static Art.Look.Palette;
using static Art.Look.Pen;

namespace Art.Features;

/// <summary>Beachcomber's Kit: a gem in a sand sieve, and a shore to lay the finds out on.</summary>
sealed class WelcomeOffer : FeatureArt
{
    /// <summary>
    /// Shared by the heap sprite and the mound in the sieve, so the two match.
    /// </summary>
    static readonly Tone s_sand = new("sand", 0xFFF3C9, 0xFBDF9B, 0xEFC573, 0xC9984A);

    protected override IEnumerable<Picture> Backdrops() => [Seascape.Noon.Paint("low-tide", new(0, 330), 1200, Sky, Finds)];

    /// <summary>
    /// At a scale of 5.6 the sieve's 900 by 550 leaves about 80 units to each side, 59 above the
    /// origin and 39 below; a part drawn beyond that leaves the picture.
    /// </summary>
    protected override IEnumerable<Picture> Sprites() =>
    [
        new("sieve", 900, 550, (canvas, body) => canvas.At(body.MidX, 330, () => Sieve(canvas), scale: 5.6f)),
        new("shore", 844, 610, Shore),
        new("heap", 250, 110, (canvas, body) => canvas.At(body.MidX, 70,
            () => Outlined(canvas, "M-52 6 Q-30 -22 0 -22 T52 6 Q0 22 -52 6Z", s_sand), scale: 2.2f)),
    ];

    static void Sky(SKCanvas canvas) =>
        Seaside.Clouds(canvas, (-1400, 520, 1.6f), (-780, 240, 1.2f), (800, 480, 1.1f), (1380, 220, 1.5f));

    static void Finds(SKCanvas canvas)
    {
        canvas.Stamp("sailboat", -860, 1050, 170);
        canvas.At(-1520, 1560, () => BeachProps.Palm(canvas, 140), scale: 1.25f);
        canvas.At(1300, 1400, () => BeachProps.Lighthouse(canvas), scale: 2);
        // The second rock is larger and comes later, so it lies in front of the first where they
        // meet.
        foreach (var (x, scale) in new[] { (1170, 1f), (1420, 1.3f) })
            canvas.At(x, 1440, () => CountryProps.Rock(canvas, Grey), scale: scale);
        foreach (var (find, x, y, size, turn) in new[]
        {
            ("anchor", -1040, 1520, 280, -14), ("spiral-shell", -740, 1640, 120, 20), ("turtle", -1200, 1820, 220, 0),
            ("coral", 820, 1500, 220, 0), ("gem-stone", 1040, 1720, 120, 14), ("crab", 1400, 1790, 170, 0),
        })
        {
            canvas.Prop(find, x, y, size, turn);
        }

        foreach (var (x, y, tone) in new[] { (-820, 1830, Coral), (740, 1800, Pink) })
            canvas.At(x, y, () => BeachProps.Starfish(canvas, tone));
    }

    static void Sieve(SKCanvas canvas)
    {
        Stroke(canvas, "M46 -2 L72 -16", Coral.Base, 8, Coral.Dark);
        Outlined(canvas, "M-52 0 L-46 24 Q0 46 46 24 L52 0Z", Coral);
        // Two rows of nine holes. Row shifts of -1.5 and 1.5 keep the pattern centred, and the i *
        // i term lifts the outer holes to follow the bowl: in the upper row the middle one is at y
        // 23.5 and the end ones at 16.78.
        for (int i = -4; i <= 4; i++)
        {
            foreach (int row in new[] { 0, 1 })
                canvas.DrawCircle(i * 9.5f + row * 3 - 1.5f, 23.5f + row * 6 - i * i * .42f, 1.6f, Brush.Fill(Coral.Dark));
        }

        // Drawn over the bowl's flat top edge: a dark rim, a bright band and the deep inside, each
        // smaller than the last.
        canvas.DrawOval(0, 0, 55, 17, Brush.Fill(Coral.Dark));
        canvas.DrawOval(0, 0, 53, 15, Brush.Fall(-15, 15, Coral.Light, White, Coral.Light));
        canvas.DrawOval(0, 0, 48, 11.5f, Brush.Fill(Coral.Deep));
        // T mirrors the control point through (0, -18), to (24, -16), so the mound has no kink at
        // its peak. The finds follow from back to front, with the front shell and coin over the
        // foot of the gem.
        Outlined(canvas, "M-46 2 Q-24 -20 0 -18 T46 2 Q0 20 -46 2Z", s_sand);
        canvas.Part(-30, -12, 20, Coins.Coin, -20);
        canvas.Part(29, -13, 19, Coins.Coin, 16);
        canvas.Part(0, -26, 58, c => Emoji.Draw(c, "gem-stone"), -6);
        canvas.Part(-22, 0, 19, c => Emoji.Draw(c, "spiral-shell"));
        canvas.Part(20, 1, 15, Coins.Coin, 8);
        canvas.Part(-62, 22, 31, c => Emoji.Draw(c, "crab"), -10);
        Stack(canvas, 60, 34, 4, 9);
        foreach (var (x, y, size) in new[] { (-38, -38, 6), (36, -44, 7), (14, -38, 4), (-58, -14, 4) })
            Sparkle(canvas, x, y, size);
    }

    static void Shore(SKCanvas canvas, SKRect body) => Seaside.Framed(canvas, body, () =>
    {
        Seaside.Sky(canvas, body, 130, Seaside.Noon);
        Seaside.Cloud(canvas, 130, 56, .7f);
        Seaside.Sea(canvas, body, 110);
        canvas.Stamp("sailboat", 770, 88, 76);
        // Sand follows the sailboat, so the shore covers the boat where they overlap, and the
        // starfish and shell must come later still.
        Seaside.Sand(canvas, body, 236);
        canvas.At(60, 380, () => BeachProps.Starfish(canvas, Coral), scale: .6f);
        canvas.Stamp("spiral-shell", 790, 366, 56);
    });
}
