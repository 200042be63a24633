/*
 * Draws the art for a seaside feature: two beach backdrops, a lifeguard hut, an emblem, a ring,
 * plates for rows and a banner, and calendar leaves. Backdrops and Sprites name the pictures and
 * hand over the callbacks that paint them. Hut builds on Cabin and Buoy, and Emblem shares Buoy.
 * Coordinates are fixed numbers fitted to the declared sizes, and later strokes cover earlier
 * ones, so the order of calls is the stacking order.
 */
using Art.Atlas;
using Art.Icons;
using Art.Look;
using Art.Scenery;
using SkiaSharp;
using static Art.Look.Palette;
using static Art.Look.Pen;

namespace Art.Features;

/// <summary>The Lifeguard's List: a watch hut on stilts, one week at noon and the next in the evening.</summary>
sealed class DailyTask : FeatureArt
{
    /// <summary>
    /// The four colours run from lightest to darkest, as in the other tones here; the shading
    /// relies on that order.
    /// </summary>
    static readonly Tone s_ready = new("ready", 0xFFFBDD, 0xFFF0A8, 0xF5C445, 0xD9921A);
    static readonly Tone s_done = new("done", 0xEFFBDC, 0xDDF3BE, 0xB5DC8C, 0x8FBF66);
    static readonly Tone s_paper = new("paper", 0xFFFFFF, 0xFFF8E7, 0xA9D8F7, 0x1C6CC4);

    protected override IEnumerable<Picture> Backdrops() =>
    [
        Seascape.Noon.Paint("noon", new(-1020, 330), 1240, Boats, Beach),
        Seascape.Sunset.Paint("evening", new(-1020, 820), 1240, Boats, Beach),
    ];

    protected override IEnumerable<Picture> Sprites() =>
    [
        new("hut", 1080, 560, (canvas, _) => Hut(canvas)),
        new("emblem", 720, 440, Emblem),
        new("ring", 132, 132, (canvas, _) => Buoy(canvas, 66, 66, 64, 50, Blue, Rgb(0xE2F8FF))),
        new("row-ready", 872, 172, (canvas, body) => Slab.Draw(canvas, body, 34, s_ready, 8, 4)),
        new("row-done", 872, 172, (canvas, body) => Slab.Draw(canvas, body, 34, s_done, 8, 4)),
        new("banner", 912, 196, (canvas, body) => Slab.Draw(canvas, body, 44, s_paper, 10, 6)),
        .. new[] { Blue, Sun, Green, Grey }.Select(Day),
    ];

    /// <summary>A leaf of a calendar.</summary>
    static Picture Day(Tone tone) => new($"day-{tone.Name}", 116, 146, (canvas, body) =>
    {
        // The dark tone fills the whole body first, so the leaf, 4 smaller on each side, leaves it
        // showing as a border.
        canvas.Round(body, 24, Brush.Fill(tone.Dark));
        var leaf = body.Grow(-4);
        canvas.Within(leaf, 20, () =>
        {
            canvas.DrawRect(leaf, Brush.Fall(leaf, White, White, Mix(White, tone.Light, .75f)));
            // The header and the foot strip span the full 116 width and rely on Within to trim
            // them to the leaf's rounded shape.
            canvas.DrawRect(Shapes.Box(0, 0, 116, 48), Brush.Fall(0, 48, tone.Light, tone.Base, tone.Base));
            canvas.DrawRect(Shapes.Box(0, 136, 116, 10), Brush.Fill(tone.Base));
        });
    });

    static void Boats(SKCanvas canvas)
    {
        canvas.Stamp("sailboat", 1100, 970, 190);
        canvas.Stamp("sailboat", -1400, 990, 120);
    }

    static void Beach(SKCanvas canvas)
    {
        canvas.At(-1560, 1760, () => BeachProps.Palm(canvas, 150), scale: 1.1f);
        canvas.Prop("umbrella-on-ground", -960, 1620, 440);
        canvas.At(880, 1560, () => BeachProps.Surfboard(canvas, Coral), turn: -6);
        canvas.At(1050, 1590, () => BeachProps.Surfboard(canvas, Sun), turn: 8);
        canvas.Prop("crab", 1240, 1780, 150);
        canvas.At(1620, 1820, () => BeachProps.Palm(canvas, -80), scale: .95f);
    }

    static void Emblem(SKCanvas canvas, SKRect body)
    {
        Buoy(canvas, body.MidX, 220, 196, 118, Coral, SKColors.Transparent);
        canvas.Part(body.MidX, 220, 250, c => Emoji.Draw(c, "clipboard"), turn: -6);
        canvas.Part(110, 250, 160, c => Emoji.Draw(c, "high-voltage"), turn: -14);
        canvas.Part(610, 200, 160, c => Emoji.Draw(c, "high-voltage"), turn: 14);
    }

    static void Hut(SKCanvas canvas)
    {
        foreach (float side in new[] { -1f, 1f })
        {
            // The sign swaps between the two ends, so the braces cross: side -1 runs from 330 at
            // the top to 750 at the bottom, side 1 the other way.
            canvas.DrawLine(540 + side * 210, 420, 540 - side * 210, 600, Brush.Line(Seaside.Wood.Deep, 18));
            Seaside.Post(canvas, Shapes.Around(540 + side * 220, 490, 36, 170));
        }

        Seaside.Post(canvas, Shapes.Box(846, 160, 14, 250));
        using var flag = Svg("M860 172 q36 -16 66 0 t66 0 v84 q-36 16 -66 0 t-66 0 z");
        // The stop at .5 appears twice, which gives a hard edge between the two colours at y 214,
        // halfway from 164 to 264, instead of a blend.
        canvas.DrawPath(
            flag, Brush.Slope(new(0, 164), new(0, 264), [Coral.Base, Coral.Base, Sun.Light, Sun.Base], [0, .5f, .5f, 1]));
        canvas.DrawPath(flag, Brush.Line(Coral.Dark, 5));

        Cabin(canvas, new SKRect(350, 170, 730, 410));
        for (float x = 226; x <= 846; x += 62)
        {
            // Steps of 62 from 226 would also put posts in front of the cabin, so the middle ones
            // are skipped. Those left stand at 226, 288, 722, 784 and 846.
            if (x is < 340 or > 720) Seaside.Post(canvas, Shapes.Box(x, 322, 16, 90));
        }

        foreach (float x in new[] { 212f, 724f }) Slab.Draw(canvas, Shapes.Box(x, 308, 144, 24), 10, Seaside.Wood, 5, 3);
        // The deck comes after the braces, cabin and railing posts to hide their ends; the posts
        // reach y 412 and the deck starts at 400.
        Slab.Draw(canvas, Shapes.Box(196, 400, 688, 44), 14, Seaside.Wood, 10, 4);
        Buoy(canvas, 270, 372, 66, 36, Coral, SKColors.Transparent);
        canvas.Part(790, 356, 120, c => Emoji.Draw(c, "clipboard"), turn: 8);
    }

    static void Cabin(SKCanvas canvas, SKRect wall)
    {
        canvas.Round(wall.Grow(5), 12, Brush.Fill(Blue.Dark));
        // Six planks of 40 fill exactly the 240 height of the wall that Hut passes, so a taller
        // wall needs more planks.
        for (int plank = 0; plank < 6; plank++)
        {
            var board = Shapes.Box(wall.Left, wall.Top + plank * 40, wall.Width, 40);
            canvas.DrawRect(board, plank % 2 == 0 ? Brush.Fall(board, White, SheetLow) : Brush.Fall(board, Blue.Light, Blue.Base));
        }

        var window = Shapes.Around(wall.MidX, 286, 270, 120);
        canvas.Round(window.Grow(14), 26, Brush.Fill(Blue.Dark));
        canvas.Round(window.Grow(9), 22, Brush.Fill(White));
        canvas.Within(window, 14, () =>
        {
            canvas.DrawRect(window, Brush.Fall(window, Blue.Deep, Blue.Light));
            // The glints run from y 360 to 210, past the window's 226 to 346, so that their
            // slanted ends are cut off by its edge.
            canvas.DrawLine(430, 360, 500, 210, Brush.Line(White.WithAlpha(110), 34));
            canvas.DrawLine(590, 360, 660, 210, Brush.Line(White.WithAlpha(80), 16));
            canvas.DrawLine(wall.MidX, 200, wall.MidX, 360, Brush.Line(White, 10));
        });

        using var roof = Shapes.Polygon(new(296, 190), new(540, 48), new(784, 190));
        // The same triangle is drawn twice, with the wider rounding underneath, which leaves a
        // dark rim around the coral.
        canvas.DrawPath(roof, Brush.Fill(Coral.Dark).Rounded(30));
        canvas.DrawPath(roof, Brush.Fall(40, 200, Coral.Light, Coral.Base, Coral.Deep).Rounded(20));
        canvas.DrawCircle(540, 134, 42, Brush.Fill(White));
        canvas.Part(540, 134, 66, c => Emoji.Draw(c, "high-voltage"));
    }

    /// <summary>
    /// Strokes circles along the middle of the band between inner and outer. For 64 and 50 the
    /// radius is 57 and the width 14; the pale and striped strokes take .8 of that, 11.2, so 1.4 of
    /// dark rim shows on either side.
    /// </summary>
    static void Buoy(SKCanvas canvas, float x, float y, float outer, float inner, Tone tone, SKColor middle)
    {
        float radius = (outer + inner) / 2, width = outer - inner;
        canvas.DrawCircle(x, y, inner, Brush.Fill(middle));
        canvas.DrawCircle(x, y, radius, Brush.Line(tone.Dark, width));
        canvas.DrawCircle(x, y, radius, Brush.Fall(y - outer, y + outer, White, White, Grey.Light).AsLine(width * .8f));
        var stripe = Brush.Fall(y - outer, y + outer, tone.Light, tone.Base, tone.Deep).AsLine(width * .8f);
        // Butt caps end each stripe exactly at its angle; round ones would lengthen it by half the
        // stroke's width at both ends.
        stripe.StrokeCap = SKStrokeCap.Butt;
        // Four stripes of 46 degrees leave gaps of 44. Starting at 22 centres them on the
        // diagonals, the first from 22 to 68.
        for (int quarter = 0; quarter < 4; quarter++)
            canvas.DrawArc(Shapes.Around(x, y, radius * 2, radius * 2), 22 + quarter * 90, 46, false, stripe);
    }
}
