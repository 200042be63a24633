/*
 * Draws a pier market at sunset: a backdrop, booth and awning sprites in three colours, a shelf, a
 * pier scene and an emblem. Sprites repeats Booth and Awning for each tone in s_tones and puts the
 * tone's name into the picture's name. The backdrop splits into Sky and Fair, and Fair and Market
 * share the stalls from TownProps. Details inside an Inked shape often overrun it and count on
 * being trimmed, and later calls cover earlier ones.
 */
using Art.Atlas;
using Art.Look;
using Art.Scenery;
using SkiaSharp;
using static Art.Look.Palette;
using static Art.Look.Pen;
using static Art.Look.Shapes;
using static Art.Scenery.Outlines;

namespace Art.Features;

/// <summary>Three Stalls: booths under striped awnings, side by side on the pier.</summary>
sealed class DorvoChoiceOffer : FeatureArt
{
    /// <summary>
    /// A tone added here yields one more booth and one more awning; renaming a tone renames its
    /// sprites.
    /// </summary>
    static readonly Tone[] s_tones = [Blue, Mint, Grape];

    protected override IEnumerable<Picture> Backdrops() => [Seascape.Sunset.Paint("evening", new(-1000, 900), 1240, Sky, Fair)];

    protected override IEnumerable<Picture> Sprites() =>
    [
        .. s_tones.Select(tone => new Picture($"booth-{tone.Name}", 280, 760, (canvas, body) => Booth(canvas, body, tone))),
        .. s_tones.Select(tone => new Picture($"awning-{tone.Name}", 296, 190, (canvas, body) => Awning(canvas, body, tone))),
        new("shelf", 190, 60, Shelf),
        new("pier", 930, 940, Pier),
        new("market", 720, 440, Market),
    ];

    static void Sky(SKCanvas canvas)
    {
        // The sun has the same centre as the point given to Seascape.Sunset.Paint in Backdrops, so
        // change both together.
        Seaside.Sun(canvas, -1000, 900, 130);
        Seaside.Clouds(canvas, (-1350, 420, 1.6f), (-620, 230, 1f), (760, 380, 1.3f), (1420, 640, 1.5f));
        canvas.At(1130, 560, () => CountryProps.Balloon(canvas));
    }

    static void Fair(SKCanvas canvas)
    {
        canvas.Boardwalk(1400);
        canvas.Railing(1410);
        foreach (int side in new[] { -1, 1 })
        {
            canvas.At(side * 660, 1580, () => TownProps.Lamp(canvas), scale: 1.1f);
            canvas.At(side * 1640, 1580, () => TownProps.Lamp(canvas), scale: 1.1f);
            // The string's ends are 1150 minus and plus 490, which is 660 and 1640, the same x as
            // the two lamps on that side.
            canvas.Garland(new(side * 1150 - 490, 960), new(side * 1150 + 490, 960), 70, 70, tone => canvas.Bulb(0, 14, 13, tone.Light));
        }

        foreach (var (x, y, tone, wares) in new[]
        {
            (-940, 1640, Coral, "watermelon"), (-1390, 1780, Blue, "kite"), (940, 1640, Pink, "teddy-bear"), (1390, 1780, Sun, "balloon"),
        })
        {
            // Stalls lower on the picture are nearer and so larger: y 1640 gives 1.025 and 1780
            // gives 1.1125. The divisor must stay a float, as whole-number division would give 1
            // for both.
            canvas.At(x, y, () => TownProps.Stall(canvas, tone, wares), scale: y / 1600f);
        }
    }

    static void Booth(SKCanvas canvas, SKRect body, Tone tone)
    {
        Seaside.Shadow(canvas, body.MidX, body.Bottom, 300);
        var wall = Box(16, 0, 248, 600);
        canvas.DrawRect(wall, Brush.Fall(wall, tone.Deep, tone.Base, Mix(tone.Light, White, .35f), tone.Light, tone.Base));
        // Draws lines at 58, 99, 140, 181 and 222, evenly about the booth's middle at 140.
        for (int x = 58; x < 250; x += 41) canvas.DrawLine(x, 0, x, 600, Brush.Line(tone.Deep.WithAlpha(60), 3));
        foreach (int x in new[] { 6, 254 }) Seaside.Post(canvas, Box(x, 0, 20, 610));
        canvas.Inked(Box(8, 610, 264, 146), 14, Seaside.Wood, () =>
        {
            for (int y = 660; y < 756; y += 48) canvas.DrawLine(8, y, 272, y, Brush.Line(Seaside.Wood.Deep.WithAlpha(150), 3));
            canvas.DrawRect(8, 610, 264, 18, Brush.Soft(Seaside.Wood.Dark.WithAlpha(110), 5));
        });
        // The ledge comes last because it hides the gap between the wall's end at 600 and the
        // counter's start at 610.
        canvas.Inked(Box(-2, 592, 284, 26), 11, Plaster, rim: 7);
    }

    static void Awning(SKCanvas canvas, SKRect body, Tone tone) => canvas.At(body.MidX, 0, () =>
    {
        // Five flaps of 57.6 make the 288 wide cloth, so Edge is -144. Ridge narrows the stripes
        // towards the top, where -144 * .66 is about -95, the corner in the path.
        const float Flap = 57.6f, Edge = -2.5f * Flap, Ridge = .66f;
        canvas.Rod("M0 44V-8", 5, Seaside.Wood);
        canvas.Inked(Svg("M4-10Q28-12 54 6Q28 12 4 24Z"), Sun, rim: 5);
        using var cloth = Svg("M-144 140Q-132 84-95 44Q0 30 95 44Q132 84 144 140"
            + string.Concat(Enumerable.Repeat("c0 56-57.6 56-57.6 0", 5)) + "Z");
        canvas.At(0, 14, () => canvas.DrawPath(cloth, Brush.Soft(Ink.WithAlpha(90), 6)));
        canvas.Inked(cloth, tone, () =>
        {
            foreach (float x in new[] { Edge + Flap, Edge + 3 * Flap })
            {
                // White covers the second and fourth flaps, from -86.4 and 28.8. The stripes reach
                // down to 190, while the scallops end at 182, so that the cloth's edge cuts them
                // round.
                canvas.DrawPath(Figure(x * Ridge, 30, x, 138, x, 190, x + Flap, 190, x + Flap, 138, (x + Flap) * Ridge, 30),
                    Brush.Fall(30, 190, White, Sheet, SheetDeep));
            }

            canvas.DrawRect(Edge, 136, 5 * Flap, 60, Brush.Fill(tone.Dark.WithAlpha(36)));
            canvas.DrawLine(Edge, 134, -Edge, 134, Brush.Line(White.WithAlpha(150), 4));
            canvas.DrawPath(Svg("M-120 108Q-110 78-88 58"), Brush.Line(White.WithAlpha(170), 7));
        });
    });

    static void Shelf(SKCanvas canvas, SKRect body)
    {
        canvas.Round(body.Lower(8), 14, Brush.Soft(Ink.WithAlpha(80), 5));
        canvas.Inked(body.Grow(-3), 14, Seaside.Wood, () =>
            canvas.DrawRect(0, 0, body.Width, 14, Brush.Fill(Seaside.Wood.Light)), rim: 6);
        foreach (float x in new[] { 20, body.Right - 20 }) canvas.DrawCircle(x, 34, 4, Brush.Fill(Seaside.Wood.Dark));
    }

    static void Pier(SKCanvas canvas, SKRect body) => Seaside.Framed(canvas, body, () =>
    {
        Seaside.Sky(canvas, body, 480, Seaside.Noon);
        Seaside.Cloud(canvas, 310, 84, .8f);
        Seaside.Cloud(canvas, 640, 60, .6f);
        Seaside.Sea(canvas, body, 480);
        // The planks are laid out around x 0, hence the move to the middle of the body.
        canvas.At(body.MidX, 0, () => canvas.Boardwalk(760));
    });

    static void Market(SKCanvas canvas, SKRect body)
    {
        canvas.Glow(body.MidX, 240, 200, Mint.Light.WithAlpha(150));
        foreach (int x in new[] { 22, 698 }) canvas.Rod($"M{x} 420V56", 9, Seaside.Wood);
        canvas.Garland(new(22, 60), new(698, 60), 22, 56, tone => TownProps.Pennant(canvas, tone));
        canvas.At(132, 420, () => TownProps.Stall(canvas, Blue, "bomb"), scale: .62f);
        canvas.At(588, 420, () => TownProps.Stall(canvas, Grape, "rocket"), scale: .62f);
        // The middle stall is larger, stands a little lower and is drawn last, which puts it in
        // front of the other two.
        canvas.At(360, 426, () => TownProps.Stall(canvas, Mint, "wrapped-gift"), scale: .78f);
        foreach (var (x, y, size) in new[] { (130, 28, 20), (590, 26, 24), (400, 40, 14) }) Sparkle(canvas, x, y, size);
    }
}
