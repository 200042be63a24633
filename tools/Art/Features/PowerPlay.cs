/*
 * Makes the pictures and the engine sound for a buggy race by the sea. Backdrops and Sprites pair
 * names with painters; scenes such as Arch, Postcard, Pit, Emblem and Lane are put together from
 * shared pieces like Planks, Railing, Chequer, Flag and Racer. Those pieces take position and size
 * as arguments and keep no state, so the order of calls within a scene decides what hides what.
 * Racer in turn uses Body and Wheel, which also serve as sprites of their own.
 */
using Art.Atlas;
using Art.Icons;
using Art.Look;
using Art.Scenery;
using Art.Sound;
using SkiaSharp;
using static Art.Look.Palette;
using static Art.Look.Pen;

namespace Art.Features;

/// <summary>Boardwalk Buggies: toy cars on the planks by the sea, under a chequered arch.</summary>
sealed class PowerPlay : FeatureArt
{
    static readonly Tone[] s_paints = [Mint, Coral, Blue, Grape, Pink];
    static readonly Tone s_ownCard = new("own", 0xD9FFF3, 0x8FEFD6, 0x35C3AA, 0x128C83);
    static readonly Tone s_card = new("card", 0xFFFFFF, 0xFFF4DC, 0xE8D3A8, 0xB0642A);

    /// <summary>
    /// The names refer to pictures that Sprites makes, so a rename there must be repeated here.
    /// Larger scenes such as arch and lane are left out.
    /// </summary>
    protected override string[] MenuSprites =>
    [
        "buggy", "point", "postcard", "paddock", "stall", "own-stall", "stall-end", "own-stall-end", "wheel", "fox",
        .. s_paints.Select(static paint => $"buggy-{paint.Name}"),
    ];

    protected override IEnumerable<Picture> Backdrops() =>
        [Seascape.Noon.Paint("promenade", new(-1050, 260), 1240, Sky, Promenade)];

    /// <summary>
    /// The icons are drawn around (0, 0): the flag is 180 * .52 = 94 high with its foot at 46, so
    /// it reaches up to about -48.
    /// </summary>
    protected override IEnumerable<Picture> Sprites() =>
    [
        new("arch", 1080, 560, (canvas, _) => Arch(canvas)),
        new("postcard", 804, 420, (canvas, body) => Postcard(canvas, body, hasRacers: true)),
        new("paddock", 804, 500, (canvas, body) => Postcard(canvas, body, hasRacers: false)),
        new("pit", 804, 210, Pit),
        new("emblem", 720, 440, Emblem),
        new("lane", 900, 164, Lane),
        new("card", 250, 164, (canvas, body) => Slab.Draw(canvas, body, 30, s_card, 8, 4)),
        new("own-card", 250, 164, (canvas, body) => Slab.Draw(canvas, body, 30, s_ownCard, 8, 4)),
        new("stall", 144, 340, (canvas, body) => Slab.Draw(canvas, body, 28, s_card, 8, 4)),
        new("own-stall", 144, 340, (canvas, body) => Slab.Draw(canvas, body, 28, s_ownCard, 8, 4)),
        EndStall("stall-end", s_card), EndStall("own-stall-end", s_ownCard),
        new("wheel", 76, 76, (canvas, _) => Wheel(canvas, 38, 38)) { Scale = 2 },
        .. s_paints.Select(static paint =>
            new Picture($"buggy-{paint.Name}", 260, 150, (canvas, _) => Body(canvas, paint)) { Scale = 2 }),
        .. new[] { "fox", "penguin", "panda" }.Select(static face =>
            new Picture(face, 110, 110, (canvas, _) => canvas.Stamp(face, 55, 55, 110)) { Scale = 2 }),
        Icon.Make("point", canvas => Flag(canvas, -30, 46, 4, .52f)),
        Icon.Make("buggy", canvas => Racer(canvas, 0, 38, .39f, Coral, "fox")),
    ];

    /// <summary>A stall at the row's end: its right half is rounder than its left.</summary>
    static Picture EndStall(string name, Tone tone) => new(name, 144, 340, (canvas, body) =>
    {
        // The slab is drawn twice, cut to one half each time: with a width of 144 the clips meet
        // at x = 72. They reach well beyond the body on the other sides, so only the middle is
        // cut. The left radius of 28 equals that of the plain stalls.
        foreach (var (side, radius) in new[] { (-1, 28), (1, 68) })
        {
            // A clip can only shrink the one before it, so without Restore the second half would
            // be clipped to nothing.
            canvas.Save();
            canvas.ClipRect(Shapes.Around(body.MidX + side * body.Width, body.MidY, body.Width * 2, body.Height * 2));
            Slab.Draw(canvas, body, radius, tone, 8, 4);
            canvas.Restore();
        }
    });

    /// <summary>A toy engine that revs twice.</summary>
    protected override void WriteSounds()
    {
        var synth = new Synth(.9);
        // The second rev starts at .2, before the .35 of the first is over, so the two run into
        // one another.
        foreach (var (at, fade) in new[] { (0, .35), (.2, .9) })
        {
            // Start and end are both multiplied by the partial's number, 70 to 165 for the first
            // and 560 to 1320 for the eighth, so the partials keep their ratios as they slide. The
            // last factor falls from 1 to .5 at the fourth.
            for (int partial = 1; partial <= 8; partial++) synth.Tone(at, 70 * partial, 165 * partial, .16, fade, 1 / Math.Sqrt(partial));
            synth.Noise(at, 700, fade, .5);
        }

        WriteEffect("rev", synth, -10);
    }

    static void Sky(SKCanvas canvas) =>
        Seaside.Clouds(canvas, (-1350, 480, 1.7f), (-760, 170, 1.2f), (60, 230, .9f), (820, 330, 1.6f), (1420, 150, 1.3f));

    static void Promenade(SKCanvas canvas)
    {
        canvas.At(960, 1080, () => BigWheel.OnPier(canvas));
        canvas.Stamp("sailboat", -900, 1060, 170);
        canvas.At(-1520, 1440, () => BeachProps.Palm(canvas, 120));
        canvas.At(-1080, 1420, () => BeachProps.Cabin(canvas, Mint), scale: .8f);
        canvas.Prop("umbrella-on-ground", 860, 1420, 300);
        canvas.At(1560, 1440, () => BeachProps.Palm(canvas, -90), scale: .9f);
        // The railing's foot and the top of the boards are both at 1500, and the boards come
        // second to cover the ends of the posts. From -1740 to 1740 at 120 makes 29 whole boards.
        Railing(canvas, -1740, 1740, 1500, 1.5f);
        Planks(canvas, new SKRect(-1740, 1500, 1740, 1930), 120);
        Racer(canvas, -1230, 1800, 1.7f, Blue, "penguin");
        Racer(canvas, 1130, 1780, 1.6f, Pink, "panda");
    }

    static void Arch(SKCanvas canvas)
    {
        canvas.DrawRect(new SKRect(50, 330, 1030, 420), Brush.Fall(330, 420, Rgb(0x6FE0EE), Rgb(0x2CB4E6)));
        Railing(canvas, 50, 1030, 400, 1);
        Planks(canvas, new SKRect(40, 400, 1040, 560), 62);
        foreach (int side in new[] { -1, 1 })
        {
            // On both sides the near pole stands 496 from the middle and runs down to 560, the far
            // one 290 from it and only to 420. The far pole follows the bunting and covers its
            // end.
            Pole(canvas, 540 + side * 496, 176, 560);
            Bunting(canvas, new(540 + side * 496, 196), new(540 + side * 290, 128), 26, 4);
            Pole(canvas, 540 + side * 290, 56, 420);
        }

        var banner = Shapes.Around(540, 116, 540, 90);
        canvas.Round(banner.Grow(6), 20, Brush.Fill(Ink));
        // 540 by 90 divides into 18 by 3 squares of 30, so the pattern fills the banner evenly and
        // the clip only rounds its corners.
        canvas.Within(banner, 14, () => Chequer(canvas, banner, 30));
        var lights = Shapes.Around(540, 116, 250, 104);
        Slab.Draw(canvas, lights, 44, Mint, 8);
        foreach (var (index, tone) in new[] { Coral, Sun, Green }.Index())
        {
            float x = 464 + index * 76;
            canvas.DrawCircle(x, 112, 33, Brush.Fill(Mint.Dark));
            canvas.DrawCircle(
                x, 112, 28, Brush.Radial(x - 8, 102, 40, [White, tone.Light, tone.Base, tone.Deep], [0, .25f, .6f, 1]));
        }
    }

    static void Postcard(SKCanvas canvas, SKRect body, bool hasRacers) => Seaside.Framed(canvas, body, () =>
    {
        Seaside.Sky(canvas, body, 200, Seaside.Noon);
        Seaside.Cloud(canvas, 150, 130, .6f);
        Seaside.Cloud(canvas, 600, 140, .5f);
        Seaside.Sea(canvas, body, 190);
        Railing(canvas, -10, 814, 264, .9f);
        Planks(canvas, new SKRect(-20, 264, 824, body.Bottom + 4), 56);
        Bunting(canvas, new(-10, 6), new(402, 14), 36, 7);
        Bunting(canvas, new(402, 14), new(814, 6), 36, 7);
        // This leaves only the painting callback, so control still returns to Framed.
        if (!hasRacers) return;
        Chequer(canvas, new SKRect(700, 264, 752, body.Bottom), 26);
        Flag(canvas, 690, 270, 2, .95f);
        // Far to near: a buggy lower on the card is larger and drawn later, so it overlaps those
        // behind.
        Racer(canvas, 110, 326, .8f, Blue, "penguin");
        Racer(canvas, 290, 362, .92f, Coral, "panda");
        Racer(canvas, 540, 384, 1.16f, Mint, "fox");
    });

    /// <summary>Leaves its middle free for the parked buggy.</summary>
    static void Pit(SKCanvas canvas, SKRect body) => Seaside.Framed(canvas, body, () =>
    {
        canvas.DrawRect(body, Brush.Fall(body, Mint.Light, White));
        Chequer(canvas, body with { Top = 108, Bottom = 140 }, 16);
        Planks(canvas, new SKRect(-20, 140, 824, body.Bottom + 4), 56);
        canvas.Prop("fuel-pump", 190, 188, 160);
        canvas.Prop("toolbox", 72, 194, 84);
        canvas.Stamp("penguin", 606, 128, 124);
        // A pile of three: the lower wheels are 76 apart and the upper one is 74.4 from both, so
        // with a radius of 37 they all but touch.
        foreach (var (x, y) in new[] { (664, 160), (740, 160), (702, 96) }) Wheel(canvas, x, y);
    });

    static void Emblem(SKCanvas canvas, SKRect body)
    {
        // With the origin moved to the middle, the mirrored flag lands at -60, opposite the first.
        // The racer comes afterwards and hides their feet.
        canvas.At(body.MidX, 0, () =>
        {
            Flag(canvas, 60, 330, 24, 1.6f);
            canvas.Mirrored(() => Flag(canvas, 60, 330, 24, 1.6f));
        });
        Racer(canvas, body.MidX, 380, 1.7f, Mint, "fox");
    }

    static void Lane(SKCanvas canvas, SKRect body)
    {
        Slab.Draw(canvas, body, 30, Seaside.Wood, 8, 4);
        // The deck is shorter by 8, the number also passed to Slab.Draw, which leaves the slab's
        // lower edge in view.
        var deck = body with { Bottom = body.Bottom - 8 };
        canvas.Within(deck, 30, () =>
        {
            Planks(canvas, deck, 48);
            canvas.DrawRect(deck with { Left = 762 }, Brush.Fall(deck, White, SheetLow));
            Chequer(canvas, deck with { Left = 723, Right = 762 }, 19.5f);
        });
    }

    // The boardwalk and what stands along it.

    /// <summary>Boards that lie across the way.</summary>
    static void Planks(SKCanvas canvas, SKRect area, float width)
    {
        // Seeding anew in each call means that two areas with the same number of boards get the
        // same row of shades.
        var (wood, random) = (Seaside.Wood, new Random(5));
        canvas.DrawRect(area, Brush.Fill(wood.Deep));
        for (float x = area.Left; x < area.Right; x += width)
        {
            // Taking 1.5 off both sides lets the dark ground show as a gap of 3. The loop steps by
            // width, which must be above 0 or it would not end.
            var board = new SKRect(x + 1.5f, area.Top, MathF.Min(area.Right, x + width) - 1.5f, area.Bottom);
            float shade = .15f + .3f * random.NextSingle();
            canvas.Round(board, 4, Brush.Fall(board, Mix(wood.Light, wood.Base, shade), Mix(wood.Light, wood.Base, shade + .4f)));
            foreach (float y in new[] { area.Top + width * .3f, area.Bottom - width * .3f })
                canvas.DrawCircle(board.MidX, y, width * .055f, Brush.Fill(wood.Deep.WithAlpha(170)));
        }
    }

    static void Railing(SKCanvas canvas, float left, float right, float foot, float scale)
    {
        foreach (var (colour, width) in new[] { (Blue.Deep, 17f), (White, 11f) })
        {
            for (float x = left + 40 * scale; x < right; x += 75 * scale)
                canvas.DrawLine(x, foot - 76 * scale, x, foot, Brush.Line(colour, width * scale));
            foreach (int height in new[] { 34, 70 })
                canvas.DrawLine(
                    left, foot - height * scale, right, foot - height * scale, Brush.Line(colour, width * scale * .85f));
        }
    }

    static void Pole(SKCanvas canvas, float x, float top, float foot)
    {
        var pole = new SKRect(x - 14, top, x + 14, foot);
        canvas.Round(pole.Grow(4), 10, Brush.Fill(Coral.Dark));
        canvas.Within(pole, 8, () =>
        {
            canvas.DrawRect(pole, Brush.Fill(White));
            for (float y = top; y < foot + 40; y += 60) canvas.DrawLine(x - 24, y + 14, x + 24, y - 14, Brush.Line(Coral.Base, 26));
            canvas.DrawRect(pole with { Left = x + 5 }, Brush.Fill(Ink.WithAlpha(40)));
        });
        canvas.DrawCircle(x, top - 8, 26, Brush.Fill(Sun.Dark));
        canvas.DrawCircle(x, top - 8, 22, Brush.Radial(x - 7, top - 16, 32, [White, Sun.Light, Sun.Base, Sun.Deep]));
    }

    static void Bunting(SKCanvas canvas, SKPoint from, SKPoint to, float sag, int count)
    {
        // For example, with a sag of 26 between (44, 196) and (250, 128), t = .5 gives x = 147 and
        // y = 162 + 26 = 188.
        SKPoint At(float t) => new(float.Lerp(from.X, to.X, t), float.Lerp(from.Y, to.Y, t) + 4 * sag * t * (1 - t));
        for (int i = 0; i < count; i++)
        {
            SKPoint a = At((i + .12f) / count), b = At((i + .88f) / count);
            var tone = new[] { Sun, Coral, Mint, Pink }[i % 4];
            using var pennant = Shapes.Polygon(a, b, new((a.X + b.X) / 2, (a.Y + b.Y) / 2 + 48));
            canvas.DrawPath(pennant, Brush.Line(tone.Dark, 6));
            canvas.DrawPath(pennant, Brush.Fall(a.Y, a.Y + 48, tone.Light, tone.Base));
        }

        for (int i = 0; i < 24; i++) canvas.DrawLine(At(i / 24f), At((i + 1) / 24f), Brush.Line(White, 5));
    }

    static void Chequer(SKCanvas canvas, SKRect area, float square)
    {
        canvas.DrawRect(area, Brush.Fill(White));
        // Squares at the right and lower edges are drawn whole and may overrun the area: in Pit
        // 804 / 16 is 50.25, so the last column passes the picture's edge.
        for (int row = 0; row * square < area.Height; row++)
        {
            // In Lane the area is 39 wide with squares of 19.5: column 2 would start at 39, above
            // the limit of 38.5, and is left out.
            for (int column = row % 2; column * square < area.Width - .5f; column += 2)
                canvas.DrawRect(Shapes.Box(area.Left + column * square, area.Top + row * square, square, square), Brush.Fill(Ink));
        }
    }

    /// <summary>Stands on the point; 180 high at scale 1.</summary>
    static void Flag(SKCanvas canvas, float x, float y, float turn, float scale) => canvas.At(x, y, () =>
    {
        // The wave depends on u alone, so cells that share an edge compute the same points for it:
        // about 9 up at u = 1 and 9 down at u = 3.
        static SKPoint Cloth(float u, float v) => new(4 + u * 31, -160 + v * 31 - 9 * MathF.Sin(u * 1.5f));
        // The outlines of all 12 cells come first; the fills then cover the lines between cells
        // and leave ink only around the whole cloth.
        foreach (bool isOutline in new[] { true, false })
        {
            for (int cell = 0; cell < 12; cell++)
            {
                var (v, u) = Math.DivRem(cell, 4);
                using var square = Shapes.Polygon(
                    Cloth(u, v), Cloth(u + .5f, v), Cloth(u + 1, v), Cloth(u + 1, v + 1), Cloth(u + .5f, v + 1), Cloth(u, v + 1));
                canvas.DrawPath(square, isOutline ? Brush.Line(Ink, 11) : Brush.Fill((u + v) % 2 == 0 ? White : Mint.Deep));
            }
        }

        // The pole reaches 8.5 to both sides, so drawn here it covers the cloth's edge at x = 4.
        canvas.DrawLine(0, -8, 0, -164, Brush.Line(Sun.Dark, 17));
        canvas.DrawLine(0, -8, 0, -164, Brush.Line(Sun.Base, 9));
        canvas.DrawCircle(0, -166, 14, Brush.Fill(Sun.Dark));
        canvas.DrawCircle(0, -166, 10, Brush.Fill(Sun.Light));
    }, turn, scale);

    // The buggies and their drivers.

    /// <summary>A whole buggy with its driver, standing on the point.</summary>
    static void Racer(SKCanvas canvas, float x, float y, float scale, Tone paint, string face) => canvas.At(x, y, () =>
    {
        Seaside.Shadow(canvas, 0, -2, 230);
        // In the car's own frame the wheels end at 138 + 37 = 175, so -176 sets them on y, and
        // -130 centres the 260 wide body on x.
        canvas.At(-130, -176, () =>
        {
            canvas.Stamp(face, 112, 36, 104);
            Body(canvas, paint);
            Wheel(canvas, 62, 138);
            Wheel(canvas, 200, 138);
        });
    }, scale: scale);

    /// <summary>260 by 150, facing right; the wheels go at 62 and 200.</summary>
    static void Body(SKCanvas canvas, Tone paint)
    {
        using var screen = Svg("M168 78 L160 40 Q186 44 200 78 Z");
        using var wing = Svg("M8 38 L52 44 L50 56 L38 55 L44 76 L28 76 L24 53 L8 51 Z");
        using var hull = Svg(
            "M14 112 Q10 70 44 68 L66 66 Q74 88 96 88 L140 88 Q158 88 164 72 Q226 72 246 98 Q256 116 246 132 Q242 140 228 140 "
            + "L32 140 Q14 140 14 112 Z");
        canvas.DrawPath(screen, Brush.Line(Blue.Dark, 8));
        canvas.DrawPath(screen, Brush.Fall(40, 78, White, Blue.Light));
        canvas.DrawPath(wing, Brush.Line(Sun.Dark, 8));
        canvas.DrawPath(wing, Brush.Fall(38, 76, Sun.Light, Sun.Deep));
        // Only the hull and its star take the paint; screen, wing and lamp look the same on every
        // buggy.
        canvas.DrawPath(hull, Brush.Line(paint.Dark, 10));
        canvas.DrawPath(hull, Brush.Fall(66, 140, paint.Light, paint.Base, paint.Base, paint.Deep));
        canvas.DrawLine(18, 104, 244, 104, Brush.Line(White.WithAlpha(220), 8));
        canvas.DrawLine(176, 82, 212, 87, Brush.Line(White.WithAlpha(190), 5));
        canvas.DrawCircle(131, 113, 20, Brush.Fill(White));
        using var star = Shapes.Star(131, 114, 15, 7);
        canvas.DrawPath(star, Brush.Fill(paint.Deep));
        canvas.DrawCircle(242, 102, 13, Brush.Fill(Sun.Dark));
        canvas.DrawCircle(242, 102, 9.5f, Brush.Radial(240, 99, 12, [White, Sun.Light]));
    }

    static void Wheel(SKCanvas canvas, float x, float y)
    {
        canvas.DrawCircle(x, y, 37, Brush.Fill(Ink));
        canvas.DrawCircle(x, y, 30, Brush.Line(TrackFoot, 5));
        canvas.DrawCircle(x, y, 21, Brush.Radial(x, y, 21, [Sun.Light, Sun.Light, Sun.Base]));
        for (int bolt = 0; bolt < 5; bolt++)
        {
            // The first bolt sits at the right, and the others follow in steps of 72 degrees.
            var (sin, cos) = MathF.SinCos(bolt * MathF.Tau / 5);
            canvas.DrawCircle(x + 13 * cos, y + 13 * sin, 3.6f, Brush.Fill(Sun.Dark));
        }

        canvas.DrawCircle(x, y, 6, Brush.Fill(White));
    }
}
