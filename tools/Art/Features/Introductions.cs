/*
 * Paints the beach stage as one sprite and gives each scene a square texture named after it.
 * Backdrops lists the names with their drawing methods, so a scene has to be in that list to get a
 * picture. Scenes are drawn around (0, 0) with y growing downwards. Most start with Table, add
 * toys, and finish with flashes, arrows or a flying ball from the shared helpers further down.
 * Later drawing covers earlier drawing, so the order of calls within a scene is part of the
 * picture.
 */
using Art.Atlas;
using Art.Icons;
using Art.Look;
using Art.Toys;
using SkiaSharp;
using static Art.Look.Pen;

namespace Art.Features;

/// <summary>A small scene for each kind of toy, table and machine that shows what it does, and the beach it stands on.</summary>
sealed class Introductions : FeatureArt
{
    /// <summary>
    /// A scene unit is 512 / 116, or about 4.41, pixels, so drawings should stay within about 58 of
    /// the middle. A larger Span shows more room around the same drawing; a larger Size gives more
    /// pixels with nearly the same framing.
    /// </summary>
    const float Size = 512, Span = 116;

    /// <summary>Keeps the textures from being a power of two, as <see cref="SpriteAtlas"/> does.</summary>
    const float Edge = 4;

    static readonly Tone s_steel = new("steel", 0xFFFFFF, 0xC9D3E6, 0x8D99BA, 0x4D5780);
    static readonly Tone s_iron = new("iron", 0xA9B4D4, 0x5A6488, 0x343B5C, 0x1E2240);
    /// <summary>
    /// The shades of this white are cream and brown, so its shadows and rims come out warm instead
    /// of grey.
    /// </summary>
    static readonly Tone s_white = new("white", 0xFFFFFF, 0xFFF8E7, 0xDCC7A0, 0x8A6A3C);

    /// <summary>
    /// The size must agree with Stage, whose positions are written out for 800 by 560.
    /// </summary>
    protected override IEnumerable<Picture> Sprites() => [new("stage", 800, 560, Stage)];

    /// <summary>Each scene is a texture of its own, since only one is shown at a time.</summary>
    protected override IEnumerable<Picture> Backdrops() =>
        new (string Name, Action<SKCanvas> Draw)[]
        {
            ("can", Cans), ("color-box", ColorBoxes), ("box", Boxes), ("wooden-box", WoodenBoxes), ("jam-jar", Jar),
            ("column", Columns), ("tnt", Tnt), ("stone", Stone), ("wood", Logs), ("ice", Ice), ("pumpkin", Pumpkin),
            ("bouncer", Bouncer), ("pinata", HitPinata), ("piggy-box", Piggy), ("magnets", Magnets), ("wormhole", Wormhole),
            ("table-moving-horizontal", SlidingTable), ("table-moving-vertical", LiftingTable), ("table-rotating", TurningTable),
            ("multi-stage", Wagons), ("propeller", Propeller), ("hammer", Hammer), ("rope", Rope),
            ("wrecking-ball", WreckingBall),
        }.Select(scene => new Picture($"pictures/{scene.Name}", Size + Edge, Size + Edge,
            (canvas, body) => canvas.At(body.MidX, body.MidY, () => scene.Draw(canvas), scale: Size / Span)));

    static void Cans(SKCanvas c)
    {
        Table(c);
        // Toys that stand on the table have a y plus half their size of about 34, just past its
        // top: here 15 + 38 / 2. Keep that sum when a size changes, or the toy will float or sink.
        Toys(c, 38, Rounds.Can, (-17, 15), (17, 15));
        c.Part(9, -23, 38, Rounds.Can, 18);
        // A heading of 20 points right and slightly down, towards the upper can, and the streaks
        // trail to the upper left.
        Shot(c, -27, -22, 20);
    }

    static void ColorBoxes(SKCanvas c)
    {
        Table(c);
        c.Part(-18, 15, 37, b => Blocks.Colour(b, Palette.Blue));
        c.Part(18, 15, 37, b => Blocks.Colour(b, Palette.Sun));
        c.Part(9, -24, 37, b => Blocks.Colour(b, Palette.Mint), 16);
        Shot(c, -28, -22, 20);
    }

    static void Boxes(SKCanvas c)
    {
        Table(c);
        Toys(c, 40, Blocks.Box, (-14, 14));
        c.Part(20, -22, 42, Blocks.Box, 26);
        Shot(c, -18, -26, 10);
    }

    static void WoodenBoxes(SKCanvas c)
    {
        Table(c);
        // The upper box comes last because it overlaps the others: its bottom is at -16 + 21 = 5,
        // while their tops are at 16 - 21 = -5.
        Toys(c, 42, Blocks.Wood, (-21, 16), (21, 16), (0, -16));
    }

    static void Jar(SKCanvas c)
    {
        Table(c);
        c.Part(4, 0, 68, Rounds.Jar);
        Bits(c, Palette.Grape, (38, -22, 5), (45, -8, 3.4f), (33, -36, 3), (-33, 6, 3.6f));
        Shot(c, -33, -22, 24);
    }

    static void Columns(SKCanvas c)
    {
        Table(c);
        Toys(c, 58, Blocks.Column, (-22, 4), (22, 4));
        // The stack is worked out from the columns up: their tops are at 4 - 58 / 2 = -25, the
        // plank spans -32.5 to -23.5, and the box above ends at -42 + 10 = -32. Moving one piece
        // means moving those above it.
        c.Part(0, -28, 100, b => Solids.Block(b, Shapes.Around(0, 0, 84, 9), Seaside.Wood, 3.5f, .35f));
        c.Part(0, -42, 20, b => Blocks.Colour(b, Palette.Coral));
    }

    static void Tnt(SKCanvas c)
    {
        // The flash is drawn before the table and the toys, so it glows from behind them.
        Burst(c, 0, -6, 50);
        Table(c);
        c.Part(0, 0, 68, Rounds.Tnt);
        c.Part(-40, -28, 22, Rounds.Can, -35);
        c.Part(40, -26, 21, b => Blocks.Colour(b, Palette.Blue), 30);
    }

    static void Stone(SKCanvas c)
    {
        Table(c);
        c.Part(8, 3, 62, Blocks.Stone);
        // Between stone and ball in order, so the flash lies on the stone's face and the ball on
        // top of the flash.
        Burst(c, -21, -10, 17);
        Shot(c, -31, -14, 22);
    }

    static void Logs(SKCanvas c)
    {
        Table(c);
        Toys(c, 36, Log, (-17, 16), (17, 16), (0, -13));
        Arrow(c, "M24 -28 Q40 -24 44 -6", 44, -6, 78);
    }

    static void Ice(SKCanvas c)
    {
        Table(c);
        c.Part(2, 3, 62, Blocks.Ice);
        using var crack = Svg("M-24 -12 L-10 -3 L-2 -9 L9 3 L20 1 M-10 -3 L-8 11 L2 19");
        c.DrawPath(crack, Brush.Line(Palette.White, 2));
        // Splinters take their turn from their own x, which gives them unlike angles without more
        // numbers: x of 33 turns by 99, and 14 by 42.
        foreach (var (x, y, size) in new[] { (33f, -33f, 13f), (44f, -16f, 9f), (14f, -39f, 8f) })
            c.Part(x, y, size, Blocks.Ice, x * 3);
        Shot(c, -31, -22, 28);
    }

    static void Pumpkin(SKCanvas c)
    {
        Table(c);
        c.Part(4, 1, 70, Rounds.Pumpkin);
        Bits(c, Palette.Sun, (38, -28, 4), (46, -14, 3), (26, -38, 2.6f));
        Shot(c, -33, -27, 32);
    }

    static void Bouncer(SKCanvas c)
    {
        Table(c);
        c.Part(14, 2, 64, Rounds.Bouncer);
        // Arrow does not work out its heading, so it must match the last leg of the line. Here
        // that leg goes from (-15, -2) to (-27, -18), a step of (-12, -16), which is about -127
        // degrees. For a curve, take the leg from the last control point to the end.
        Arrow(c, "M-46 18 L-15 -2 L-27 -18", -27, -18, -127);
        c.Part(-39, -35, 22, Balls.Ball);
    }

    static void HitPinata(SKCanvas c)
    {
        // The string hangs at the same x as the toy and is drawn first, so the toy hides its lower
        // end.
        c.DrawLine(4, -54, 4, -20, Brush.Line(Seaside.Wood.Deep, 2.6f));
        c.Part(4, -2, 88, Pinata.Draw, 8);
        Bits(c, Palette.Pink, (44, 32, 3), (-38, -34, 2.6f));
        Bits(c, Palette.Mint, (30, 44, 2.6f), (44, -36, 3));
        Shot(c, -30, 36, -35);
    }

    static void Piggy(SKCanvas c)
    {
        Table(c);
        c.Part(0, 5, 58, PiggyBox);
        // Using x as the turn fans the coins out: the left one leans by -30, the middle one stands
        // upright and the right one leans by 31.
        foreach (var (x, y, size) in new[] { (0f, -36f, 21f), (-30f, -33f, 16f), (31f, -31f, 17f) })
            c.Part(x, y, size, Coins.Coin, x);
    }

    static void Magnets(SKCanvas c)
    {
        Table(c);
        // Equal and opposite places and turns make the two magnets mirror each other about x = 0,
        // where the flash sits at their shared height of 9.
        c.Part(-26, 9, 46, b => Rounds.Magnet(b, Palette.Blue), -90);
        c.Part(26, 9, 46, b => Rounds.Magnet(b, Palette.Coral), 90);
        Burst(c, 0, 9, 13);
        Arrow(c, "M-38 -26 H-12", -12, -26, 0);
        Arrow(c, "M38 -26 H12", 12, -26, 180);
    }

    static void Wormhole(SKCanvas c)
    {
        c.Part(4, -2, 100, Rounds.Wormhole);
        // The curve's last leg, from (-30, 2) to (-14, -1), climbs slightly, hence the small
        // negative heading.
        Arrow(c, "M-34 24 Q-30 2 -14 -1", -14, -1, -10);
        c.Part(-35, 37, 22, Balls.Ball);
    }

    static void SlidingTable(SKCanvas c)
    {
        LoadedTable(c, 0, 8);
        // Both arrows start 16 from the middle, clear of the pole, which is only 4 wide on either
        // side.
        Arrow(c, "M-16 30 H-42", -42, 30, 180);
        Arrow(c, "M16 30 H42", 42, 30, 0);
    }

    static void LiftingTable(SKCanvas c)
    {
        LoadedTable(c, -10, 12);
        // The arrows stand at x = 40 and leave a gap from -4 to 8 between their tails, so they
        // read as two directions and not as one long line.
        Arrow(c, "M40 -4 V-32", 40, -32, -90);
        Arrow(c, "M40 8 V36", 40, 36, 90);
    }

    static void TurningTable(SKCanvas c)
    {
        LoadedTable(c, 0, 6);
        Arrow(c, "M-44 14 C-48 36 30 40 43 21", 43, 21, -58);
    }

    static void Wagons(SKCanvas c)
    {
        // Lowers the whole scene, so what is written below at y = 24 lands at 38. It has to come
        // before the first drawing.
        c.Translate(0, 14);
        // The coupling runs from -8 to 8 while the wagons leave a gap only from -4 to 4. Drawn
        // first, its ends vanish behind them.
        c.DrawLine(-8, 24, 8, 24, Brush.Line(s_steel.Dark, 3));
        foreach (float x in new[] { -27f, 27f })
        {
            Solids.Block(c, Shapes.Around(x, 22, 46, 10), x < 0 ? Palette.Coral : Palette.Blue, 4, .3f);
            foreach (float wheel in new[] { x - 12, x + 12 }) Hub(c, wheel, 31, 8, Seaside.Wood);
        }

        Toys(c, 22, Rounds.Can, (-36, 7), (-18, 7), (-27, -13));
        Toys(c, 21, b => Blocks.Colour(b, Palette.Sun), (17, 7), (37, 7));
        c.Part(27, -13, 21, b => Blocks.Colour(b, Palette.Mint));
        Arrow(c, "M-22 -36 H18", 18, -36, 0);
    }

    static void Propeller(SKCanvas c)
    {
        for (int i = 0; i < 4; i++)
        {
            var tone = i % 2 == 0 ? Palette.Coral : s_white;
            // Blades are laid along the x axis from 3 to 47 and then turned to 28, 118, 208 and
            // 298 degrees. Even ones are coral and odd ones white, so opposite blades match.
            c.At(0, 0, () => Solids.Block(c, Shapes.Around(25, 0, 44, 16), tone, 7.5f, .25f), turn: 28 + i * 90);
        }

        // Comes after the blades to cover their inner ends, which start 3 from the middle, well
        // inside its radius of 11.
        Hub(c, 0, 0, 11, Palette.Sun);
        Arrow(c, "M32 -33 Q42 -23 45 -8", 45, -8, 80);
        // The same arrow turned by half a circle: its points are negated and its heading is 80 -
        // 180 = -100.
        Arrow(c, "M-32 33 Q-42 23 -45 8", -45, 8, -100);
    }

    static void Hammer(SKCanvas c)
    {
        c.At(6, -42, () =>
        {
            // The handle starts at 0, on the hub's centre at (6, -42), so the turn of 18 swings
            // the hammer about its pivot. Change the two positions together.
            Solids.Block(c, Shapes.Around(0, 26, 7, 52), Seaside.Wood, 3, 0);
            Solids.Block(c, Shapes.Around(0, 58, 42, 26), Palette.Coral, 7, .25f);
            foreach (float x in new[] { -21f, 21f }) Solids.Block(c, Shapes.Around(x, 58, 8, 30), Palette.Sun, 3.5f, .4f);
        }, turn: 18);
        Hub(c, 6, -42, 8, s_steel);
        // Placed where the head's right end meets the can, and drawn before the can so that the
        // can stays whole.
        Burst(c, 21, 22, 14);
        c.Part(37, 16, 28, Rounds.Can, 28);
        Arrow(c, "M-44 30 Q-24 46 2 45", 2, 45, -4);
    }

    static void Rope(SKCanvas c)
    {
        Table(c);
        Toys(c, 28, b => Blocks.Colour(b, Palette.Mint), (-28, 19));
        Toys(c, 28, b => Blocks.Colour(b, Palette.Sun), (20, 19));
        Cord(c, "M-24 -8 Q4 2 34 -20", Seaside.Wood);
        // This box and the next are drawn over the rope's ends, which stop inside them.
        c.Part(-26, -7, 28, b => Blocks.Colour(b, Palette.Blue), 12);
        c.Part(37, -22, 28, b => Blocks.Colour(b, Palette.Coral), 32);
        // The knots come after the boxes and sit close to the curve, where the rope leaves each
        // box.
        foreach (var (x, y) in new[] { (-13f, -4.6f), (25.5f, -14.5f) }) Hub(c, x, y, 3.4f, Seaside.Wood);
        Shot(c, 6, -36, 14);
    }

    static void WreckingBall(SKCanvas c)
    {
        Table(c);
        Toys(c, 26, b => Blocks.Colour(b, Palette.Blue), (26, 20));
        // Fills the space between the ball's right edge, at -11 + 20.5 = 9.5, and the box that is
        // knocked away. Both are drawn later and overlap it.
        Burst(c, 13, -4, 17);
        c.Part(32, -8, 26, b => Blocks.Colour(b, Palette.Coral), 22);
        c.Part(40, -35, 22, Rounds.Can, 40);
        // Ends at (-10, -6), inside the ball, which is drawn later and hides the loose end. The
        // hub at (-4.5, -21) lies almost on this line, so it must move with it.
        Cord(c, "M4 -46 L-10 -6", s_steel);
        Hub(c, 4, -46, 7, Palette.Sun);
        Hub(c, -4.5f, -21, 4.5f, Palette.Sun);
        c.DrawCircle(-11, -2, 20.5f, Brush.Fill(s_iron.Dark));
        // The light is centred up and left of the ball's middle. Its reach of 28 is about the
        // distance to the far edge, 19 + 9.2, so the deepest shade falls at the lower right.
        c.DrawCircle(-11, -2, 19, Brush.Radial(-17, -9, 28, [s_iron.Light, s_iron.Base, s_iron.Deep]));
        c.At(-18, -11, () => c.DrawOval(0, 0, 5.5f, 3, Brush.Fill(Palette.White.WithAlpha(200))), turn: -38);
        Arrow(c, "M-49 -8 Q-44 12 -31 20", -31, 20, 32);
    }

    // What the scenes are put together from.

    /// <summary>A postcard of sky, sea and sand.</summary>
    static void Stage(SKCanvas c, SKRect body)
    {
        c.Round(body.Grow(4), 44, Brush.Fill(Palette.SheetLine));
        c.Within(body, 40, () =>
        {
            c.DrawRect(body, Brush.Fall(0, 370, Palette.Rgb(0x3FAEF5), Palette.Rgb(0x8FDCFB), Palette.Rgb(0xDDF6FF)));
            Cloud(c, 110, 130, 1);
            Cloud(c, 700, 90, .75f);
            Cloud(c, 690, 270, .55f);
            // Its lower edge at 460 stays out of sight, because the shore never dips below 452 and
            // is painted over it.
            c.DrawRect(0, 360, 800, 100, Brush.Fall(360, 450, Palette.Rgb(0x2AA9E0), Palette.Rgb(0x66E0DE)));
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
        using var cloud = Svg("M-70 24 a26 26 0 0 1 6 -51 a42 42 0 0 1 78 -14 a32 32 0 0 1 44 22 a22 22 0 0 1 6 43 z");
        // The gradient ends at 24, the height of the cloud's flat base, so the blue tint gathers
        // at the bottom.
        c.DrawPath(cloud, Brush.Fall(-60, 24, Palette.White, Palette.Rgb(0xE2F3FF)));
    }, scale: scale);

    /// <summary>A table whose top is at 32.</summary>
    static void Table(SKCanvas c)
    {
        foreach (float x in new[] { -30f, 30f }) Solids.Block(c, Shapes.Around(x, 46, 8, 16), Seaside.Wood, 3, 0);
        Solids.Block(c, Shapes.Around(0, 36, 90, 11), Seaside.Wood, 4.5f, .42f);
    }

    /// <summary>A round table on a pole, with three toys.</summary>
    static void LoadedTable(SKCanvas c, float x, float y) => c.At(x, y, () =>
    {
        Solids.Block(c, Shapes.Around(0, 22, 8, 36), s_steel, 3, 0);
        Solids.Block(c, Shapes.Around(0, 40, 26, 5), s_steel, 2.5f, .3f);
        Solids.Block(c, Shapes.Around(0, 4, 68, 10), Seaside.Wood, 4.5f, .42f);
        c.Part(-14, -13, 28, b => Blocks.Colour(b, Palette.Blue));
        c.Part(14, -13, 28, b => Blocks.Colour(b, Palette.Sun));
        c.Part(0, -40, 29, Rounds.Can);
    });

    /// <summary>
    /// Places share one size and have no turn; a tilted toy is drawn with its own Part call. They
    /// are drawn in the order given, and no places means no drawing.
    /// </summary>
    static void Toys(SKCanvas c, float size, Action<SKCanvas> toy, params (float X, float Y)[] places)
    {
        foreach (var (x, y) in places) c.Part(x, y, size, toy);
    }

    /// <summary>A ball in flight, with streaks behind it.</summary>
    static void Shot(SKCanvas c, float x, float y, float heading)
    {
        c.At(x, y, () =>
        {
            foreach (var (side, length) in new[] { (-6f, 21f), (0f, 26f), (6f, 20f) })
                c.DrawLine(-12, side, -length, side, Brush.Line(Palette.White, 2.4f));
        }, turn: heading);
        c.Part(x, y, 23, Balls.Ball);
    }

    static void Burst(SKCanvas c, float x, float y, float radius)
    {
        // Both stars scale with the radius: 50 gives an outer star of 50 and 33 and an inner one
        // of 38 and 25, leaving a yellow edge round the pale centre.
        using var outer = Shapes.Star(x, y, radius, radius * .66f, 10);
        using var inner = Shapes.Star(x, y, radius * .76f, radius * .5f, 10, -72);
        c.DrawPath(outer, Brush.Fill(Palette.Sun.Base).Rounded(2));
        c.DrawPath(inner, Brush.Radial(x, y, radius * .76f, [Palette.White, Palette.Sun.Light]).Rounded(2));
    }

    static void Bits(SKCanvas c, Tone tone, params (float X, float Y, float Radius)[] bits)
    {
        // The light sits a third of the radius up and to the left, so a crumb of radius 3 is lit
        // from 1 off its centre and looks round.
        foreach (var (x, y, radius) in bits)
            c.DrawCircle(
                x, y, radius, Brush.Radial(x - radius / 3, y - radius / 3, radius * 1.4f, [tone.Light, tone.Base, tone.Deep]));
    }

    /// <summary>A line that ends in a head at (x, y).</summary>
    static void Arrow(SKCanvas c, string line, float x, float y, float heading)
    {
        using var shaft = Svg(line);
        // The tip is 6 ahead of (x, y) and the back 2 behind it, so the head overlaps the shaft's
        // end and reaches beyond the given point.
        using var head = Shapes.Polygon(new(6, 0), new(-2, -5.5f), new(-2, 5.5f));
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
        // Measures the first contour only, so the line should be a single unbroken stroke.
        using var measure = new SKPathMeasure(path);
        c.DrawPath(path, Brush.Line(tone.Dark, 6.4f));
        c.DrawPath(path, Brush.Line(tone.Light, 4.2f));
        // Strands are 3.6 apart: the wrecking ball's cord is about 42.4 long and gets 12, at 0 to
        // 39.6.
        for (float along = 0; measure.GetPositionAndTangent(along, out var at, out var way)
            && along < measure.Length; along += 3.6f)
        {
            // The tangent gives the cord's direction at that point, so the strands keep the same
            // slant round a bend.
            float heading = float.RadiansToDegrees(MathF.Atan2(way.Y, way.X));
            c.At(at.X, at.Y, () => c.DrawLine(-1.2f, 1.8f, 1.2f, -1.8f, Brush.Line(tone.Deep, 1)), turn: heading);
        }
    }

    static void Hub(SKCanvas c, float x, float y, float radius, Tone tone)
    {
        c.DrawCircle(x, y, radius + 1.2f, Brush.Fill(tone.Dark));
        c.DrawCircle(x, y, radius, Brush.Fall(y - radius, y + radius, tone.Light, tone.Base, tone.Deep));
        c.DrawCircle(x, y, radius * .36f, Brush.Fill(tone.Dark.WithAlpha(170)));
    }

    /// <summary>A log seen from its sawn end.</summary>
    static void Log(SKCanvas c)
    {
        // Each disc is smaller than the one before, 48, 45 and 36, which leaves a dark rim of 3
        // and a band of bark of 9.
        c.DrawCircle(0, 0, 48, Brush.Fill(Seaside.Wood.Dark));
        c.DrawCircle(0, 0, 45, Brush.Fall(-45, 45, Seaside.Wood.Base, Seaside.Wood.Deep));
        c.DrawCircle(0, 0, 36, Brush.Fall(-36, 36, Palette.Rgb(0xFFE9BF), Seaside.Wood.Light));
        foreach (float radius in new[] { 26f, 15f, 5f }) c.DrawCircle(1, 1, radius, Brush.Line(Seaside.Wood.Base, 3));
    }

    static void PiggyBox(SKCanvas c)
    {
        var pink = Palette.Pink with { Base = Palette.Rgb(0xFF92BE) };
        foreach (int side in new[] { -1, 1 })
        {
            using var ear = Shapes.Polygon(new(side * 16, -42), new(side * 42, -58), new(side * 42, -34));
            c.DrawPath(ear, Brush.Fill(Palette.Pink.Base).Rounded(7));
        }

        Solids.Block(c, Shapes.Around(0, 0, 94, 92), pink, 15, .18f);
        c.Round(Shapes.Around(0, -38, 30, 5), 2.5f, Brush.Fill(pink.Dark));
        c.DrawOval(0, 18, 20, 14, Brush.Fall(4, 32, Palette.Rgb(0xFFDCEB), pink.Light));
        foreach (int side in new[] { -1, 1 })
        {
            c.DrawOval(side * 7, 18, 3.4f, 5.4f, Brush.Fill(pink.Deep));
            c.DrawOval(side * 23, -6, 6, 8, Brush.Fill(Palette.Ink));
            // The shift of -2 is not mirrored with the side, so both eyes catch the light on their
            // left.
            c.DrawCircle(side * 23 - 2, -9, 2.4f, Brush.Fill(Palette.White));
        }
    }
}
