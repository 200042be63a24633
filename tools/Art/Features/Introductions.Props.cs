/*
 * Paints the pieces that scenes are built from: the beach backdrop, tables, a flying ball,
 * flashes, crumbs, arrows, cords, hubs and two toys. The methods draw straight onto the canvas
 * they are given and keep nothing between calls, so whatever is drawn later covers what is already
 * there. Positions are in the caller's units with y growing downwards, and headings are degrees
 * clockwise from the right. Stage differs in using fixed positions for a picture of 800 by 560.
 */
using Art.Icons;
using Art.Look;
using Art.Toys;
using SkiaSharp;
using static Art.Look.Pen;

namespace Art.Features;

/// <summary>What the scenes are put together from.</summary>
sealed partial class Introductions
{
    /// <summary>
    /// The colours of a tone run from lightest to darkest, and the helpers below count on that for
    /// highlights, shading and rims.
    /// </summary>
    static readonly Tone s_steel = new("steel", 0xFFFFFF, 0xC9D3E6, 0x8D99BA, 0x4D5780);
    static readonly Tone s_iron = new("iron", 0xA9B4D4, 0x5A6488, 0x343B5C, 0x1E2240);
    static readonly Tone s_white = new("white", 0xFFFFFF, 0xFFF8E7, 0xDCC7A0, 0x8A6A3C);

    /// <summary>A postcard of sky, sea and sand.</summary>
    static void Stage(SKCanvas c, SKRect body)
    {
        // The border's corner radius is the inner 40 plus the 4 it grows by, which keeps its width
        // even round the corners.
        c.Round(body.Grow(4), 44, Brush.Fill(Palette.SheetLine));
        c.Within(body, 40, () =>
        {
            c.DrawRect(body, Brush.Fall(0, 370, Palette.Rgb(0x3FAEF5), Palette.Rgb(0x8FDCFB), Palette.Rgb(0xDDF6FF)));
            Cloud(c, 110, 130, 1);
            Cloud(c, 700, 90, .75f);
            Cloud(c, 690, 270, .55f);
            c.DrawRect(0, 360, 800, 100, Brush.Fall(360, 450, Palette.Rgb(0x2AA9E0), Palette.Rgb(0x66E0DE)));
            // The outline runs past the picture at both sides and below, from -20 to 820 and down
            // to 600, so that only its wavy top edge shows. The white line goes first: the sand
            // covers its inner half and leaves 8 of its 16 as foam.
            using var shore = Svg("M-20 446 C120 416 240 452 400 436 S660 414 820 442 V600 H-20 Z");
            c.DrawPath(shore, Brush.Line(Palette.White.WithAlpha(220), 16));
            c.DrawPath(shore, Brush.Fall(420, 560, Palette.Rgb(0xFFEDB8), Palette.Rgb(0xF9CF85)));
            c.DrawOval(400, 516, 170, 16, Brush.Soft(Palette.Rgb(0xB0642A, 80), 9));
            c.At(74, 506, () => Emoji.Draw(c, "spiral-shell"), turn: -14, scale: .56f);
            c.At(716, 494, () => Emoji.Draw(c, "crab"), scale: .8f);
        });
    }

    static void Cloud(SKCanvas c, float x, float y, float scale) => c.At(x, y, () =>
    {
        // The vertical steps -51, -14, 22 and 43 add up to 0, so the outline ends at the height of
        // 24 where it began and closes with a flat base.
        using var cloud = Svg("M-70 24 a26 26 0 0 1 6 -51 a42 42 0 0 1 78 -14 a32 32 0 0 1 44 22 a22 22 0 0 1 6 43 z");
        c.DrawPath(cloud, Brush.Fall(-60, 24, Palette.White, Palette.Rgb(0xE2F3FF)));
    }, scale: scale);

    /// <summary>A table whose top is at 32.</summary>
    static void Table(SKCanvas c)
    {
        // Legs reach from 38 to 54 and the board from 30.5 to 41.5; drawing the board second hides
        // the tops of the legs.
        foreach (float x in new[] { -30f, 30f }) Solids.Block(c, Shapes.Around(x, 46, 8, 16), Seaside.Wood, 3, 0);
        Solids.Block(c, Shapes.Around(0, 36, 90, 11), Seaside.Wood, 4.5f, .42f);
    }

    /// <summary>A round table on a pole, with three toys.</summary>
    static void LoadedTable(SKCanvas c, float x, float y) => c.At(x, y, () =>
    {
        // The pole goes first, as its ends at 4 and 40 lie at the centres of the board and the
        // foot, which cover them.
        Solids.Block(c, Shapes.Around(0, 22, 8, 36), s_steel, 3, 0);
        Solids.Block(c, Shapes.Around(0, 40, 26, 5), s_steel, 2.5f, .3f);
        Solids.Block(c, Shapes.Around(0, 4, 68, 10), Seaside.Wood, 4.5f, .42f);
        c.Part(-14, -13, 28, b => Blocks.Colour(b, Palette.Blue));
        c.Part(14, -13, 28, b => Blocks.Colour(b, Palette.Sun));
        c.Part(0, -40, 29, Rounds.Can);
    });

    static void Toys(SKCanvas c, float size, Action<SKCanvas> toy, params (float X, float Y)[] places)
    {
        foreach (var (x, y) in places) c.Part(x, y, size, toy);
    }

    /// <summary>A ball in flight, with streaks behind it.</summary>
    static void Shot(SKCanvas c, float x, float y, float heading)
    {
        c.At(x, y, () =>
        {
            // Streaks lie on the negative x side, behind a ball that heads right, and turn with
            // the heading. The ball itself is drawn unturned.
            foreach (var (side, length) in new[] { (-6f, 21f), (0f, 26f), (6f, 20f) })
                c.DrawLine(-12, side, -length, side, Brush.Line(Palette.White, 2.4f));
        }, turn: heading);
        c.Part(x, y, 23, Balls.Ball);
    }

    static void Burst(SKCanvas c, float x, float y, float radius)
    {
        using var outer = Shapes.Star(x, y, radius, radius * .66f, 10);
        using var inner = Shapes.Star(x, y, radius * .76f, radius * .5f, 10, -72);
        c.DrawPath(outer, Brush.Fill(Palette.Sun.Base).Rounded(2));
        c.DrawPath(inner, Brush.Radial(x, y, radius * .76f, [Palette.White, Palette.Sun.Light]).Rounded(2));
    }

    static void Bits(SKCanvas c, Tone tone, params (float X, float Y, float Radius)[] bits)
    {
        foreach (var (x, y, radius) in bits)
            c.DrawCircle(
                x, y, radius, Brush.Radial(x - radius / 3, y - radius / 3, radius * 1.4f, [tone.Light, tone.Base, tone.Deep]));
    }

    /// <summary>A line that ends in a head at (x, y).</summary>
    static void Arrow(SKCanvas c, string line, float x, float y, float heading)
    {
        using var shaft = Svg(line);
        using var head = Shapes.Polygon(new(6, 0), new(-2, -5.5f), new(-2, 5.5f));
        // The first pass is wider and dark, the second narrower and white, which leaves a rim of
        // 1.3 on each side of the shaft. Both parts must be drawn dark before either turns white,
        // or the head's rim would cut across the shaft.
        foreach (var (colour, rim) in new[] { (Palette.Blue.Dark, 2.6f), (Palette.White, 0f) })
        {
            c.DrawPath(shaft, Brush.Line(colour, 4 + rim));
            c.At(x, y, () => c.DrawPath(head, Brush.Fill(colour).Rounded(1.5f + rim)), turn: heading);
        }
    }

    /// <summary>A twisted rope or cable along a line.</summary>
    static void Cord(SKCanvas c, string line, Tone tone)
    {
        using var path = Svg(line);
        using var measure = new SKPathMeasure(path);
        c.DrawPath(path, Brush.Line(tone.Dark, 6.4f));
        c.DrawPath(path, Brush.Line(tone.Light, 4.2f));
        // Skia pins a distance beyond the end to the end, so the length check is what stops the
        // loop. A path without length fails the first call and gets no strands.
        for (float along = 0; measure.GetPositionAndTangent(along, out var at, out var way)
            && along < measure.Length; along += 3.6f)
        {
            float heading = float.RadiansToDegrees(MathF.Atan2(way.Y, way.X));
            c.At(at.X, at.Y, () => c.DrawLine(-1.2f, 1.8f, 1.2f, -1.8f, Brush.Line(tone.Deep, 1)), turn: heading);
        }
    }

    static void Hub(SKCanvas c, float x, float y, float radius, Tone tone)
    {
        c.DrawCircle(x, y, radius + 1.2f, Brush.Fill(tone.Dark));
        c.DrawCircle(x, y, radius, Brush.Fall(y - radius, y + radius, tone.Light, tone.Base, tone.Deep));
        // The centre is translucent, so the shading beneath still shows through.
        c.DrawCircle(x, y, radius * .36f, Brush.Fill(tone.Dark.WithAlpha(170)));
    }

    /// <summary>A log seen from its sawn end.</summary>
    static void Log(SKCanvas c)
    {
        c.DrawCircle(0, 0, 48, Brush.Fill(Seaside.Wood.Dark));
        c.DrawCircle(0, 0, 45, Brush.Fall(-45, 45, Seaside.Wood.Base, Seaside.Wood.Deep));
        c.DrawCircle(0, 0, 36, Brush.Fall(-36, 36, Palette.Rgb(0xFFE9BF), Seaside.Wood.Light));
        // Rings sit 1 off centre, so the sawn face looks less regular.
        foreach (float radius in new[] { 26f, 15f, 5f }) c.DrawCircle(1, 1, radius, Brush.Line(Seaside.Wood.Base, 3));
    }

    static void PiggyBox(SKCanvas c)
    {
        // The copy changes the base colour for this toy alone; the shared pink stays as it is.
        var pink = Palette.Pink with { Base = Palette.Rgb(0xFF92BE) };
        foreach (int side in new[] { -1, 1 })
        {
            using var ear = Shapes.Polygon(new(side * 16, -42), new(side * 42, -58), new(side * 42, -34));
            c.DrawPath(ear, Brush.Fill(Palette.Pink.Base).Rounded(7));
        }

        // Drawn after the ears, since the body's top at -46 must cover their lower ends at -34.
        Solids.Block(c, Shapes.Around(0, 0, 94, 92), pink, 15, .18f);
        c.Round(Shapes.Around(0, -38, 30, 5), 2.5f, Brush.Fill(pink.Dark));
        c.DrawOval(0, 18, 20, 14, Brush.Fall(4, 32, Palette.Rgb(0xFFDCEB), pink.Light));
        foreach (int side in new[] { -1, 1 })
        {
            c.DrawOval(side * 7, 18, 3.4f, 5.4f, Brush.Fill(pink.Deep));
            c.DrawOval(side * 23, -6, 6, 8, Brush.Fill(Palette.Ink));
            c.DrawCircle(side * 23 - 2, -9, 2.4f, Brush.Fill(Palette.White));
        }
    }
}
