/*
 * Lists the lagoon's sprites and its one backdrop, and holds the Skia routines that draw them. The
 * routines for single things work around an origin, so the sprite list, Lagoon, Postcard and
 * Emblem can place the same Island or Crab by moving and scaling the canvas. Below them stand
 * Blob, Outlined, Foam and Plateau, which supply edges, outlines and depth. Colours are constants
 * and random numbers come from fixed seeds or from arguments, so a rerun repeats the same shapes.
 * What is drawn later lies in front, which makes the order of calls part of the result.
 */
using Art.Atlas;
using Art.Icons;
using Art.Look;
using Art.Scenery;
using SkiaSharp;
using static Art.Look.Palette;
using static Art.Look.Pen;

namespace Art.Features;

/// <summary>Crab Crossing: a green lagoon with mossy stepping stones, crabs on their traps, and a treasure island.</summary>
sealed class TroubleTrap : FeatureArt
{
    static readonly SKColor s_deep = Rgb(0x1596D8), s_lagoon = Rgb(0x25C3D6), s_shallow = Rgb(0x7BEBD8);
    static readonly Tone s_rock = new("rock", 0xF4F1EC, 0xC3C3D2, 0x7F86A8, 0x414A73);
    static readonly Tone s_sand = new("sand", 0xFFF3C8, 0xFFD98A, 0xE8A954, 0x9A5E22);

    /// <summary>
    /// This has to match the name of a picture in Sprites, here the whole crab.
    /// </summary>
    protected override string[] MenuSprites => ["icon"];

    /// <summary>
    /// The origin passed to At leaves room for what is drawn around it: a stone reaches about 178
    /// sideways, 70 up and 132 down, so 180, 80 fits it into 360 by 220. The crab is listed without
    /// its claws and the claw apart, while icon has the whole animal.
    /// </summary>
    protected override IEnumerable<Picture> Sprites() =>
    [
        new("stone-a", 360, 220, (canvas, _) => canvas.At(180, 80, () => Stone(canvas, seed: 1))),
        new("stone-b", 360, 220, (canvas, _) => canvas.At(180, 80, () => Stone(canvas, seed: 4))),
        new("jetty", 480, 320, (canvas, _) => canvas.At(240, 150, () => Jetty(canvas))),
        new("island", 860, 480, (canvas, _) => canvas.At(430, 300, () => Island(canvas))),
        new("chest", 240, 220, (canvas, _) => canvas.At(120, 212, () => Chest(canvas))),
        new("trap", 240, 170, (canvas, _) => canvas.At(120, 130, () => Trap(canvas))),
        new("crab", 170, 120, (canvas, _) => canvas.At(85, 76, () => CrabBody(canvas))),
        new("claw", 70, 100, (canvas, _) => canvas.At(35, 94, () => Claw(canvas))),
        new("shoal", 340, 170, Shoal),
        new("wave", 110, 30, (canvas, _) => Wave(canvas, 8, 10, 1)),
        new("ripple", 400, 170, (canvas, body) => canvas.DrawOval(body.Grow(-6), Brush.Line(White, 7))),
        new("mark", 52, 46, Mark),
        new("postcard", 804, 440, Postcard),
        new("emblem", 720, 440, Emblem),
        Icon.Make("fish", canvas => Emoji.Draw(canvas, "tropical-fish")),
        new("icon", 220, 190, (canvas, _) => canvas.At(110, 128, () => Crab(canvas), scale: 1.1f)),
    ];

    protected override IEnumerable<Picture> Backdrops() => [new("lagoon", 2304, 1200, Lagoon)];

    /// <summary>Shown at twice its size; the middle 540 by 960 is what a tall window sees.</summary>
    static void Lagoon(SKCanvas canvas, SKRect body)
    {
        // Sky, hills and water meet at this line. The hills are ovals centred on it, and Water,
        // drawn next, covers their lower halves.
        const float Horizon = 350;
        Seaside.Sky(canvas, body, Horizon, Seaside.Noon);
        Seaside.Sun(canvas, 1680, 220, 40);
        Seaside.Clouds(canvas, (180, 240, 1f), (520, 200, 1.2f), (800, 290, .7f), (1520, 280, .8f), (1900, 210, 1.1f));
        foreach (var (x, width, height) in new[] { (420, 240, 44), (640, 130, 26), (1800, 200, 36), (2050, 260, 52) })
            canvas.DrawOval(x, Horizon, width, height, Brush.Fall(Horizon - height, Horizon, Rgb(0x8FE0B0), Rgb(0x6CC8C0)));
        Water(canvas, body, Horizon);

        // The fixed seed keeps the weeds in place. Each takes three numbers in the order x, y,
        // scale, so a draw added in between moves the ones that follow.
        var random = new Random(2);
        for (int i = 0; i < 46; i++)
        {
            float x = body.Width * random.NextSingle(), y = float.Lerp(560, body.Bottom, random.NextSingle());
            canvas.At(x, y, () => Weed(canvas), scale: .4f + .5f * random.NextSingle());
        }

        // The islands stay clear of the middle, x 882 to 1422: the one at 580 ends near 736 and
        // the one at 1760 starts near 1580.
        foreach (var (x, y, scale) in new[] { (580, 560, .38f), (1760, 900, .44f), (70, 900, .44f), (2170, 520, .3f) })
            canvas.At(x, y, () => Island(canvas), scale: scale);
        canvas.At(580, 562, () => Crab(canvas), scale: .32f);
        canvas.Stamp("turtle", 1760, 892, 76);
        // The position serves as the seed, so the two stones differ in shape.
        foreach (var (x, y) in new[] { (660, 900), (1630, 560) }) canvas.At(x, y, () => Stone(canvas, x), scale: .36f);
    }

    /// <summary>Deep blue at the horizon and green in front, with a net of light on the ground.</summary>
    static void Water(SKCanvas canvas, SKRect body, float horizon)
    {
        var sea = body with { Top = horizon };
        canvas.DrawRect(sea,
            Brush.Slope(new(0, horizon), new(0, body.Bottom), [s_deep, s_lagoon, Mix(s_lagoon, s_shallow, .7f)], [0, .4f, 1]));
        var random = new Random(9);
        // Rows and cells grow with the distance from the horizon, which gives depth: 14 below it
        // the next row is 8.6 away and the size is 17, while 850 below it the figures are 46 and
        // 80.
        for (float y = horizon + 14; y < body.Bottom + 30; y += 8 + (y - horizon) * .045f)
        {
            float size = 16 + (y - horizon) * .075f;
            // Starting up to one size left of the edge and running up to one size past the right
            // leaves no bare margin, and the random start keeps rows from lining up. The next cell
            // is two to four sizes on.
            for (float x = -size * random.NextSingle(); x < body.Right + size; x += size * (2 + 2 * random.NextSingle()))
            {
                using var cell = Blob(size * (.7f + .5f * random.NextSingle()), size * .26f, random.Next(), .2f);
                canvas.At(x, y, () => canvas.DrawPath(cell, Brush.Fill(White.WithAlpha((byte)random.Next(8, 30)))));
            }
        }

        canvas.DrawLine(body.Left, horizon, body.Right, horizon, Brush.Line(White.WithAlpha(150), 2));
    }

    /// <summary>Points at the player; its white rim sets it off from the crowd.</summary>
    static void Mark(SKCanvas canvas, SKRect body)
    {
        const string Outline = "M4 4 H48 L26 42 Z";
        using var arrow = Svg(Outline);
        // White reaches 10 beyond the shape and the green outline 4.5, which leaves a rim of 5.5.
        canvas.DrawPath(arrow, Brush.Line(White, 20));
        Outlined(canvas, Outline, Green);
    }

    static void Weed(SKCanvas canvas)
    {
        // T continues a curve with its control point mirrored, which bends a blade the other way.
        using var blades = Svg("M0 0 Q-14 -20 0 -36 T0 -70 M-14 0 Q-34 -14 -26 -28 T-34 -50 M14 0 Q30 -12 24 -26 T34 -54");
        canvas.DrawPath(blades, Brush.Line(Mint.Deep.WithAlpha(46), 9));
    }

    static void Wave(SKCanvas canvas, float x, float y, float scale) => canvas.At(x, y, () =>
    {
        using var crest = Svg("M0 12 Q18 14 30 0 Q46 16 62 0 Q76 14 94 12");
        canvas.DrawPath(crest, Brush.Line(White.WithAlpha(190), 6));
    }, scale: scale);

    /// <summary>A stone under water: what is left of one that has sunk.</summary>
    static void Shoal(SKCanvas canvas, SKRect body)
    {
        var haze = Brush.Fill(White.WithAlpha(84));
        haze.ColorFilter = SKColorFilter.CreateBlendMode(Mint.Deep.WithAlpha(150), SKBlendMode.SrcATop);
        haze.ImageFilter = SKImageFilter.CreateBlur(2.5f, 2.5f);
        // The rock is painted whole into a layer, and the faint alpha, tint and blur apply once
        // when Restore lays it down. Set on the single shapes instead, the stacked layers of
        // Plateau would show through one another.
        canvas.SaveLayer(haze);
        canvas.At(body.MidX, body.MidY - 14, () => Rock(canvas, seed: 3), scale: .82f);
        canvas.Restore();
    }

    static void Postcard(SKCanvas canvas, SKRect body) => Seaside.Framed(canvas, body, () =>
    {
        Seaside.Sky(canvas, body, 130, Seaside.Noon);
        Seaside.Cloud(canvas, 110, 66, .8f);
        Seaside.Cloud(canvas, 350, 80, .55f);
        Water(canvas, body, 130);
        canvas.At(600, 176, () => Island(canvas), scale: .52f);
        canvas.At(600, 176, () => Chest(canvas), scale: .6f);
        // The stones go from far to near, growing from .36 to .6, and x is the seed that shapes
        // them.
        foreach (var (x, y, scale) in new[] { (400, 236, .36f), (270, 282, .46f), (116, 348, .6f) })
            canvas.At(x, y, () => Stone(canvas, x), scale: scale);
        // The two arcs lead from stone to stone: their ends near x 120, 270 and 398 match the
        // stones at 116, 270 and 400, so both have to move together.
        using var leap = Svg("M120 320 Q150 130 262 262 M280 258 Q330 130 398 222");
        var dots = Brush.Line(White, 8);
        dots.PathEffect = SKPathEffect.CreateDash([1, 17], 0);
        canvas.DrawPath(leap, dots);
        canvas.Stamp("parrot", 186, 186, 110, 10);
        Wave(canvas, 330, 350, .7f);
        Wave(canvas, 30, 200, .5f);
        canvas.At(664, 404, () => Trap(canvas), scale: .95f);
        // The cage top comes to about y 305 and the crab's feet to about 319, so it stands on the
        // trap and has to be drawn after it.
        canvas.At(664, 286, () => Crab(canvas), -6, .86f);
    });

    static void Emblem(SKCanvas canvas, SKRect body)
    {
        canvas.At(360, 296, () => Island(canvas), scale: .82f);
        canvas.At(360, 320, () => Chest(canvas), scale: 1.25f);
        canvas.At(170, 300, () => Crab(canvas), -8, .8f);
        canvas.At(550, 304, () => Crab(canvas), 8, .7f);
    }

    // What stands in the lagoon, each drawn around its origin.

    /// <summary>An oval with an uneven edge.</summary>
    static SKPath Blob(float width, float height, int seed, float unevenness)
    {
        const int Corners = 11;
        var random = new Random(seed);
        // Reach varies by unevenness either way, so .06 keeps corners between .94 and 1.06 of the
        // oval.
        SKPoint[] corners =
        [
            .. Enumerable.Range(0, Corners)
                .Select(i => (Angle: MathF.Tau * i / Corners, Reach: 1 + unevenness * (2 * random.NextSingle() - 1)))
                .Select(corner => new SKPoint(width * corner.Reach * MathF.Cos(corner.Angle),
                    height * corner.Reach * MathF.Sin(corner.Angle))),
        ];
        using var path = new SKPathBuilder();
        // Corners act as control points and the curve touches only the midpoints, where
        // neighbouring pieces share a direction, so the edge stays smooth. The modulo joins corner
        // 10 to corner 0, and the path closes on its starting point.
        path.MoveTo(Between(Corners - 1));
        for (int i = 0; i < Corners; i++) path.QuadTo(corners[i], Between(i));
        path.Close();
        return path.Detach();

        SKPoint Between(int i) =>
            new((corners[i].X + corners[(i + 1) % Corners].X) / 2, (corners[i].Y + corners[(i + 1) % Corners].Y) / 2);
    }

    static void Outlined(SKCanvas canvas, string outline, Tone tone)
    {
        using var path = Svg(outline);
        canvas.DrawPath(path, Brush.Line(tone.Dark, 9));
        canvas.DrawPath(path, Brush.Fall(path.TightBounds, tone.Light, tone.Base, tone.Base));
    }

    static void Foam(SKCanvas canvas, float y, float width, float height) => canvas.At(0, y, () =>
    {
        using var edge = Blob(width, height, (int)width, .06f);
        canvas.DrawPath(edge, Brush.Fill(White.WithAlpha(110)));
        canvas.DrawPath(edge, Brush.Line(White.WithAlpha(230), 6));
    });

    /// <summary>A flat top on a side of that depth.</summary>
    static void Plateau(SKCanvas canvas, SKPath top, int depth, Tone tone)
    {
        // Each layer is outlined before a side is painted, so the lines remain only around the
        // silhouette.
        for (int y = depth; y >= 0; y--) canvas.At(0, y, () => canvas.DrawPath(top, Brush.Line(tone.Dark, 9)));
        // Going from the foot up, each layer hides the one below but for a strip of 1. A depth of
        // 0 skips this loop and its division.
        for (int y = depth; y > 0; y--)
        {
            var side = Mix(tone.Deep, tone.Dark, .35f * y / depth);
            canvas.At(0, y, () => canvas.DrawPath(top, Brush.Slope(
                new(top.Bounds.Left, 0), new(top.Bounds.Right, 0), [Mix(side, tone.Base, .6f), side, Mix(side, tone.Dark, .3f)])));
        }

        canvas.DrawPath(top, Brush.Fall(top.Bounds, tone.Light, Mix(tone.Light, tone.Base, .7f)));
        canvas.DrawPath(top, Brush.Line(White.WithAlpha(130), 3));
    }

    static void Stone(SKCanvas canvas, int seed)
    {
        Foam(canvas, 52, 178, 80);
        Rock(canvas, seed);
    }

    /// <summary>
    /// Stone adds foam to this; Shoal uses it bare, as a sunken stone has no waterline.
    /// </summary>
    static void Rock(SKCanvas canvas, int seed)
    {
        using var top = Blob(160, 70, seed, .07f);
        Plateau(canvas, top, 42, s_rock);
        canvas.Save();
        canvas.ClipPath(top, antialias: true);
        int side = seed % 2 == 0 ? 1 : -1;
        foreach (var (x, y, width) in new[] { (-104, -36, 92), (-146, 10, 44), (128, 40, 56) })
        {
            // Each patch gets its own edge from seed + x; a negative sum is fine, since Random
            // takes its absolute value.
            using var moss = Blob(width, width * .44f, seed + x, .22f);
            canvas.At(side * x, y + 5, () => canvas.DrawPath(moss, Brush.Fill(Green.Deep)));
            canvas.At(side * x, y, () => canvas.DrawPath(moss, Brush.Fall(moss.Bounds, Green.Light, Green.Base)));
        }

        foreach (var (x, y, size) in new[] { (70, -36, 11), (96, -18, 6), (-60, 38, 9), (-34, 48, 5) })
            canvas.DrawOval(side * x, y, size, size / 2f, Brush.Fill(s_rock.Deep.WithAlpha(90)));
        // The clip to the top face ends here, since the circles that follow belong on the side
        // below it.
        canvas.Restore();
        foreach (var (x, y, size) in new[] { (96, 78, 8), (76, 88, 6), (114, 70, 5) })
        {
            canvas.DrawCircle(side * -x, y, size, Brush.Fill(Sheet));
            canvas.DrawCircle(side * -x, y, size * .4f, Brush.Fill(s_rock.Dark));
        }
    }

    static void Jetty(SKCanvas canvas)
    {
        Foam(canvas, 70, 238, 92);
        // The posts come first so that the front plank, reaching to y 102, hides their tops and
        // leaves the part down to 136.
        foreach (int x in new[] { -176, -12, 152 }) Seaside.Post(canvas, Shapes.Box(x, 60, 26, 76));
        Seaside.Post(canvas, Shapes.Box(-200, -146, 12, 110));
        canvas.At(-186, -142, () => Outlined(canvas, "M0 0 Q40 2 84 26 Q40 48 0 52 Z", Green));
        for (int plank = 0; plank < 5; plank++)
        {
            float half = 190 + plank * 6 + plank % 2 * 6, y = -70 + plank * 32;
            Slab.Draw(
                canvas, new(-half, y, half, y + (plank == 4 ? 44 : 34)), 8, Seaside.Wood, plank == 4 ? 16 : 6, 3, shadow: false);
            foreach (int side in new[] { -1, 1 })
                canvas.DrawCircle(side * (half - 22), y + 13, 3.5f, Brush.Fill(Seaside.Wood.Dark));
        }
    }

    static void Island(SKCanvas canvas)
    {
        canvas.DrawOval(0, 36, 410, 126, Brush.Soft(s_shallow.WithAlpha(200), 8));
        Foam(canvas, 30, 384, 120);
        // The seeds are fixed, so the islands in the backdrop, postcard and emblem share one
        // outline.
        using var beach = Blob(356, 108, 6, .05f);
        Plateau(canvas, beach, 24, s_sand);
        using var lawn = Blob(290, 44, 2, .1f);
        canvas.At(0, -66, () => Plateau(canvas, lawn, 10, Green));
        canvas.Stamp("palm-tree", -226, -176, 250, -6);
        canvas.Stamp("palm-tree", 226, -150, 200, 8);
        foreach (var (x, y, size) in new[] { (-276, -52, 30), (-240, -44, 22), (262, -48, 26), (170, -46, 20) })
        {
            canvas.DrawCircle(x, y, size + 4, Brush.Fill(Green.Dark));
            canvas.DrawCircle(x, y, size, Brush.Fall(y - size, y + size, Green.Light, Green.Base, Green.Deep));
        }

        canvas.Stamp("hibiscus", -262, -54, 46);
        canvas.Stamp("spiral-shell", 286, 22, 50, 20);
    }

    /// <summary>Open and full; the origin is its foot.</summary>
    static void Chest(SKCanvas canvas)
    {
        Seaside.Shadow(canvas, 0, 0, 240);
        var wood = new Tone("chest", 0xD98A45, 0xB0642A, 0x8A4720, 0x4E250C);
        Outlined(canvas, "M-92 -100 L-100 -166 Q-96 -204 -56 -204 H56 Q96 -204 100 -166 L92 -100 Z", Sun);
        canvas.Round(new(-80, -188, 80, -96), 24, Brush.Fall(-188, -100, wood.Dark, wood.Base));
        // Rows go from the back, 3 coins at y -152, to the front, 5 at -106; the box drawn
        // afterwards covers their lower parts.
        foreach (var (row, count) in new[] { (2, 3), (1, 4), (0, 5) })
        {
            for (int i = 0; i < count; i++)
                canvas.Part((i - (count - 1) / 2f) * 37, -106 - row * 23, 56, Coins.Coin, i * 25 + row * 40);
        }

        Slab.Draw(canvas, new(-98, -96, 98, -4), 14, wood, 12, shadow: false);
        foreach (int y in new[] { -62, -38 }) canvas.DrawLine(-92, y, 92, y, Brush.Line(wood.Dark.WithAlpha(110), 3));
        foreach (int x in new[] { -82, 58 }) Slab.Draw(canvas, Shapes.Box(x, -90, 24, 86), 5, Sun, 8, 3, shadow: false);
        Slab.Draw(canvas, new(-104, -104, 104, -80), 9, Sun, 7, 4, shadow: false);
        Slab.Draw(canvas, new(-22, -94, 22, -42), 14, Sun, 7, 4, shadow: false);
        canvas.DrawCircle(0, -74, 7, Brush.Fill(Sun.Dark));
        canvas.DrawLine(0, -74, 0, -60, Brush.Line(Sun.Dark, 6));
    }

    /// <summary>A cage of hoops and net; the origin is on the water.</summary>
    static void Trap(SKCanvas canvas)
    {
        Foam(canvas, 4, 118, 32);
        using var cage = Svg("M-88 0 V-44 Q-88 -104 -28 -104 H28 Q88 -104 88 -44 V0 Z");
        canvas.DrawPath(cage, Brush.Fall(-104, 0, Mint.Dark.WithAlpha(210), Mint.Deep.WithAlpha(220)));
        canvas.Save();
        canvas.ClipPath(cage, antialias: true);
        // Two slanted lines start at each x from -200 to 184. Those leaning right are needed from
        // the far left and those leaning left from the far right to fill the cage between -88 and
        // 88.
        for (int x = -200; x < 200; x += 24)
        {
            foreach (int slope in new[] { -104, 104 }) canvas.DrawLine(x, 0, x + slope, -104, Brush.Line(Sheet.WithAlpha(210), 3));
        }

        canvas.Restore();
        canvas.DrawCircle(0, -48, 24, Brush.Fill(Ink));
        using var ribs = Svg("M-46 0 V-102 M46 0 V-102 M-25 -48 A25 25 0 1 0 25 -48 A25 25 0 1 0 -25 -48");
        foreach (var (frame, width) in new[] { (ribs, 7), (cage, 11) })
        {
            canvas.DrawPath(frame, Brush.Line(Seaside.Wood.Dark, width + 7));
            canvas.DrawPath(frame, Brush.Fall(-104, 0, Seaside.Wood.Light, Seaside.Wood.Base).AsLine(width));
        }

        Slab.Draw(canvas, new(-100, -10, 100, 12), 8, Seaside.Wood, 7, 4, shadow: false);
        canvas.DrawCircle(92, 4, 23, Brush.Fill(Sun.Dark));
        canvas.DrawCircle(92, 4, 19, Brush.Fall(-15, 23, Sun.Light, Sun.Base));
        canvas.DrawLine(77, 5, 107, 3, Brush.Line(White, 8));
    }

    static void Crab(SKCanvas canvas)
    {
        foreach (int side in new[] { -1, 1 })
        {
            // Scaling by -1 mirrors both the place and the tilt of the claw; Save and Restore keep
            // it from reaching the next pass.
            canvas.Save();
            canvas.Scale(side, 1);
            canvas.At(42, -4, () => Claw(canvas), 20);
            canvas.Restore();
        }

        CrabBody(canvas);
    }

    static void CrabBody(SKCanvas canvas)
    {
        // The last stroke is the eye stalk, ending at 22,-46 behind the eye drawn later at 22,-52.
        using var limbs = Svg("M44 4 Q74 0 78 20 M42 14 Q64 14 66 34 M32 22 Q48 26 48 38 M20 -20 L22 -46");
        foreach (int side in new[] { -1, 1 })
        {
            canvas.Save();
            canvas.Scale(side, 1);
            canvas.DrawPath(limbs, Brush.Line(Coral.Dark, 14));
            canvas.DrawPath(limbs, Brush.Line(Coral.Base, 7));
            canvas.Restore();
        }

        Outlined(canvas, "M-56 2 Q-54 -34 0 -34 Q54 -34 56 2 Q48 32 0 32 Q-48 32 -56 2 Z", Coral);
        canvas.DrawOval(-26, -19, 13, 5, Brush.Fill(White.WithAlpha(150)));
        using var grin = Svg("M-18 -2 Q0 4 18 -2 Q14 20 0 20 Q-14 20 -18 -2 Z");
        canvas.DrawPath(grin, Brush.Fill(Coral.Dark));
        canvas.DrawOval(0, 14, 8, 4, Brush.Fill(Pink.Light));
        foreach (int side in new[] { -1, 1 })
        {
            canvas.DrawOval(side * 35, 4, 8, 5, Brush.Fill(Pink.Light.WithAlpha(190)));
            canvas.DrawCircle(side * 22, -52, 20, Brush.Fill(Coral.Dark));
            canvas.DrawCircle(side * 22, -52, 16, Brush.Fill(White));
            // The glint sits 3 to the left of either pupil, not mirrored, so both eyes are lit
            // from one side.
            canvas.DrawCircle(side * 19, -50, 8.5f, Brush.Fill(Ink));
            canvas.DrawCircle(side * 19 - 3, -53, 3, Brush.Fill(White));
        }
    }

    /// <summary>The origin is the shoulder.</summary>
    static void Claw(SKCanvas canvas)
    {
        canvas.DrawLine(0, 0, 4, -36, Brush.Line(Coral.Dark, 18));
        canvas.DrawLine(0, 0, 4, -36, Brush.Line(Coral.Base, 10));
        Outlined(canvas, "M4 -32 Q-24 -38 -18 -72 Q-4 -66 2 -54 Q8 -72 0 -88 Q34 -78 29 -52 Q24 -32 4 -32 Z", Coral);
    }
}
