/*
 * Makes the pictures that events have in common. Rank, Clock and Hand each return a finished
 * Picture for Sprites, while Backdrops passes Fireworks and PartyBeach to the night seascape as
 * the painters of its details. The clock and its hand are separate pictures, so the hand can be
 * turned over a still dial, and their centres have to be lined up when they are put together.
 */
using Art.Atlas;
using Art.Look;
using Art.Scenery;
using SkiaSharp;
using static Art.Look.Palette;

namespace Art.Features;

/// <summary>What the events share: the discs of the ranks, the clock of the countdowns, and the party behind rewards.</summary>
sealed class LiveOps : FeatureArt
{
    static readonly Tone s_bronze = new("bronze", 0xFFC79A, 0xE08A4C, 0xB05E2A, 0x6E3410);

    protected override IEnumerable<Picture> Sprites() =>
    [
        Rank("rank-gold", Sun), Rank("rank-silver", Grey), Rank("rank-bronze", s_bronze), Rank("rank", Grape),
        Rank("rank-own", Mint),
        Clock(), Hand(),
    ];

    protected override IEnumerable<Picture> Backdrops() => [Seascape.Night.Paint("party", new(0, 1040), 1440, Fireworks, PartyBeach)];

    /// <summary>The fireworks keep clear of the middle, where the emblem and the title are.</summary>
    static void Fireworks(SKCanvas canvas)
    {
        // The opacity varies from 60 to 219, as the upper bound of Next is exclusive, so the stars
        // differ in brightness.
        canvas.Scatter(Backdrop.Band(0, 900), 150, 5, (_, random) =>
            canvas.DrawPath(Shapes.Star(0, 0, 10, 3, 4), Brush.Fill(Sheet.WithAlpha((byte)random.Next(60, 220)))));
        // Bursts are drawn in a box of 300 times their scale. The nearest ones, at -470 and 480,
        // reach in to -335 and 330, which keeps the middle free.
        foreach (var (x, y, scale, tone) in new[]
        {
            (-1420, 330, 1.5f, Mint), (-900, 400, 1.9f, Pink), (-1130, 760, 1f, Sun), (-470, 130, .9f, Sun),
            (480, 170, 1f, Pink), (930, 480, 1.8f, Sun), (1400, 290, 1.4f, Blue), (1240, 800, .9f, Coral),
        })
        {
            canvas.At(x, y, () => canvas.Tinted(tone.Light, () => Loading.Firework(canvas, Shapes.Around(0, 0, 300, 300))), scale: scale);
        }
    }

    static void PartyBeach(SKCanvas canvas)
    {
        // One pass for each side: multiplying x and the angles by side mirrors the scene, and only
        // colours and the starfish's height differ.
        foreach (var (side, tone) in new[] { (-1, Coral), (1, Mint) })
        {
            canvas.At(side * 1130, 1620, () => BeachProps.Cabin(canvas, tone), scale: 1.15f);
            canvas.At(side * 900, 1660, () => BeachProps.Surfboard(canvas, side < 0 ? Sun : Pink), turn: side * 8);
            // Adding -380 and 380 after the mirroring makes both garlands run from left to right.
            canvas.Garland(new(side * 1180 - 380, 1190), new(side * 1180 + 380, 1190), 50, 76, bulb => canvas.Bulb(0, 14, 13, bulb.Light));
            canvas.At(side * 740, 1720, () => BeachProps.Palm(canvas, side * 130), scale: .95f);
            canvas.At(side * 1580, 1800, () => BeachProps.Palm(canvas, side * -110), scale: 1.35f);
            canvas.At(side * 420, 1810 - side * 30, () => BeachProps.Starfish(canvas, side < 0 ? Coral : Sun));
        }
    }

    /// <summary>A stopwatch without its hand; the dial's middle lies 5 below the picture's.</summary>
    static Picture Clock() => new("clock", 86, 86, (canvas, _) =>
    {
        canvas.DrawRoundRect(36, 4, 14, 14, 2, 2, Brush.Fill(Sun.Dark));
        canvas.DrawRoundRect(29, 0, 28, 12, 5, 5, Brush.Fill(Sun.Dark));
        canvas.DrawRoundRect(32, 2.5f, 22, 6.5f, 3, 3, Brush.Fall(2, 9, Sun.Light, Sun.Base));
        // Covers the lower part of the button's neck. With radius 38 around y = 48 the rim ends
        // exactly at the picture's bottom, 86.
        canvas.DrawCircle(43, 48, 38, Brush.Fill(Sun.Dark));
        canvas.DrawCircle(43, 48, 34.5f, Brush.Fall(12, 84, White, Sun.Light, Sun.Base, Sun.Deep));
        canvas.DrawCircle(43, 48, 28, Brush.Fill(Sun.Dark));
        canvas.DrawCircle(43, 48, 26.5f, Brush.Fall(20, 50, Grey.Light, White));
        for (int hour = 0; hour < 12; hour++)
        {
            // Counts clockwise from the top: hour 3 gives sin 1 and cos 0, so its dot lies at 65,
            // 48. Every third dot is larger.
            var (sin, cos) = MathF.SinCos(hour * MathF.Tau / 12);
            canvas.DrawCircle(43 + 22 * sin, 48 - 22 * cos, hour % 3 == 0 ? 2.2f : 1.1f, Brush.Fill(Blue.Dark));
        }
    })
    { Scale = 2 };

    static Picture Hand() => new("clock-hand", 56, 56, (canvas, _) =>
    {
        // The pivot is the picture's own middle, 28, 28, so it can spin about its centre; the hand
        // reaches 17 up and 5 down from there.
        canvas.DrawLine(28, 33, 28, 11, Brush.Line(Coral.Base, 5));
        canvas.DrawCircle(28, 28, 5, Brush.Fill(Coral.Deep));
        canvas.DrawCircle(28, 28, 2, Brush.Fill(White));
    })
    { Scale = 2 };

    static Picture Rank(string name, Tone tone) => new(name, 76, 76, (canvas, _) =>
    {
        // Shrinking discs leave a dark rim of 3.5 and a ring of 6.5. The ring darkens downwards
        // and the face lightens, so the face looks sunken.
        canvas.DrawCircle(38, 38, 38, Brush.Fill(tone.Dark));
        canvas.DrawCircle(38, 38, 34.5f, Brush.Fall(0, 76, White, tone.Light, tone.Deep));
        canvas.DrawCircle(38, 38, 28, Brush.Fall(10, 66, tone.Deep, tone.Base, tone.Base));
    })
    { Scale = 2 };
}
