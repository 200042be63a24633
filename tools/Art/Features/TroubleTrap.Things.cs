/*
 * Draws the lagoon's solid things with Skia calls, as static routines that expect the canvas to be
 * moved to where the thing belongs. Blob makes uneven ovals, Foam and Plateau turn them into water
 * rims and raised ground, and Rock, Island and Jetty build on these, while Outlined serves shapes
 * given as SVG outlines. Nothing is stored between calls and random shapes come from seeds, so the
 * same arguments give the same drawing. Within a routine the order of calls decides what lies in
 * front.
 */
using Art.Icons;
using Art.Look;
using Art.Scenery;
using SkiaSharp;
using static Art.Look.Palette;
using static Art.Look.Pen;

namespace Art.Features;

/// <summary>What stands in the lagoon, each drawn around its origin.</summary>
sealed partial class TroubleTrap
{
    static readonly Tone s_rock = new("rock", 0xF4F1EC, 0xC3C3D2, 0x7F86A8, 0x414A73);
    static readonly Tone s_sand = new("sand", 0xFFF3C8, 0xFFD98A, 0xE8A954, 0x9A5E22);

    /// <summary>An oval with an uneven edge.</summary>
    static SKPath Blob(float width, float height, int seed, float unevenness)
    {
        const int Corners = 11;
        var random = new Random(seed);
        // Each corner lies 1/11 of a turn from the last, at a reach from 1 - unevenness to just
        // under 1 + unevenness. The array fixes the random values once, since Between reads the
        // corners again.
        SKPoint[] corners =
        [
            .. Enumerable.Range(0, Corners)
                .Select(i => (Angle: MathF.Tau * i / Corners, Reach: 1 + unevenness * (2 * random.NextSingle() - 1)))
                .Select(corner => new SKPoint(width * corner.Reach * MathF.Cos(corner.Angle),
                    height * corner.Reach * MathF.Sin(corner.Angle))),
        ];
        using var path = new SKPathBuilder();
        // The corners only pull the curve, which passes through the midpoints between them and so
        // has no kinks. It starts between corners 10 and 0 and ends there too, as corner 10 comes
        // last. Without unevenness it reaches about 96 percent of width and height.
        path.MoveTo(Between(Corners - 1));
        for (int i = 0; i < Corners; i++) path.QuadTo(corners[i], Between(i));
        path.Close();
        // The caller owns the path and has to dispose it.
        return path.Detach();

        SKPoint Between(int i) =>
            new((corners[i].X + corners[(i + 1) % Corners].X) / 2, (corners[i].Y + corners[(i + 1) % Corners].Y) / 2);
    }

    /// <summary>
    /// The tight bounds leave out curve control points, so the gradient fits the shape that is
    /// seen.
    /// </summary>
    static void Outlined(SKCanvas canvas, string outline, Tone tone)
    {
        using var path = Svg(outline);
        canvas.DrawPath(path, Brush.Line(tone.Dark, 9));
        canvas.DrawPath(path, Brush.Fall(path.TightBounds, tone.Light, tone.Base, tone.Base));
    }

    /// <summary>
    /// The width doubles as the seed, so foam of one width has one edge wherever it is drawn.
    /// </summary>
    static void Foam(SKCanvas canvas, float y, float width, float height) => canvas.At(0, y, () =>
    {
        using var edge = Blob(width, height, (int)width, .06f);
        canvas.DrawPath(edge, Brush.Fill(White.WithAlpha(110)));
        canvas.DrawPath(edge, Brush.Line(White.WithAlpha(230), 6));
    });

    /// <summary>A flat top on a side of that depth.</summary>
    static void Plateau(SKCanvas canvas, SKPath top, int depth, Tone tone)
    {
        // The outlines of all layers come before any side; mixed into the next loop, they would
        // leave dark lines across the sides.
        for (int y = depth; y >= 0; y--) canvas.At(0, y, () => canvas.DrawPath(top, Brush.Line(tone.Dark, 9)));
        // Painting from the foot up leaves one unit of each layer in sight. The share of tone.Dark
        // is .35 at the foot and falls towards the top; for depth 0 the loop does not run, so
        // nothing is divided by zero.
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

    static void Rock(SKCanvas canvas, int seed)
    {
        using var top = Blob(160, 70, seed, .07f);
        Plateau(canvas, top, 42, s_rock);
        canvas.Save();
        // The clip keeps moss on the top face. At x 96 that face ends near y 56 and the side near
        // 98, so the circle at 78 has to wait until the clip is lifted.
        canvas.ClipPath(top, antialias: true);
        // Odd seeds mirror the placing of moss, pits and circles, while the seed itself shapes the
        // edges.
        int side = seed % 2 == 0 ? 1 : -1;
        foreach (var (x, y, width) in new[] { (-104, -36, 92), (-146, 10, 44), (128, 40, 56) })
        {
            using var moss = Blob(width, width * .44f, seed + x, .22f);
            canvas.At(side * x, y + 5, () => canvas.DrawPath(moss, Brush.Fill(Green.Deep)));
            canvas.At(side * x, y, () => canvas.DrawPath(moss, Brush.Fall(moss.Bounds, Green.Light, Green.Base)));
        }

        foreach (var (x, y, size) in new[] { (70, -36, 11), (96, -18, 6), (-60, 38, 9), (-34, 48, 5) })
            canvas.DrawOval(side * x, y, size, size / 2f, Brush.Fill(s_rock.Deep.WithAlpha(90)));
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
        foreach (int x in new[] { -176, -12, 152 }) Seaside.Post(canvas, Shapes.Box(x, 60, 26, 76));
        Seaside.Post(canvas, Shapes.Box(-200, -146, 12, 110));
        canvas.At(-186, -142, () => Outlined(canvas, "M0 0 Q40 2 84 26 Q40 48 0 52 Z", Green));
        for (int plank = 0; plank < 5; plank++)
        {
            // Planks come from back to front, 32 apart and 34 high, so each covers the last 2 of
            // the one behind. The half widths run 190, 202, 202, 214, 214, which staggers the
            // ends.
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
        // The back row is drawn first and highest: 3 coins at y -152, 4 at -129, 5 at -106.
        // Subtracting (count - 1) / 2 centres a row, so five coins stand at -74 to 74, and the
        // chest's front then hides their lower parts.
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
        // Lines lean 104 over a height of 104, so they start as far as 200 out for the net to
        // reach both sides of a cage that is only 88 wide each way.
        for (int x = -200; x < 200; x += 24)
        {
            foreach (int slope in new[] { -104, 104 }) canvas.DrawLine(x, 0, x + slope, -104, Brush.Line(Sheet.WithAlpha(210), 3));
        }

        // The clip ends here because half of the cage's frame lies outside it.
        canvas.Restore();
        canvas.DrawCircle(0, -48, 24, Brush.Fill(Ink));
        // The ring takes two half circles, as an arc that ends where it starts draws nothing.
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
        // Mirroring the canvas turns the 20 degree lean too, so one claw serves both sides. The
        // body follows and covers the shoulders.
        foreach (int side in new[] { -1, 1 })
        {
            canvas.Save();
            canvas.Scale(side, 1);
            canvas.At(42, -4, () => Claw(canvas), 20);
            canvas.Restore();
        }

        CrabBody(canvas);
    }

    static void CrabBody(SKCanvas canvas)
    {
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
        // These are placed by sign instead of mirroring the canvas, so the glints stay on the same
        // side: pupils at -19 and 19, glints at -22 and 16.
        foreach (int side in new[] { -1, 1 })
        {
            canvas.DrawOval(side * 35, 4, 8, 5, Brush.Fill(Pink.Light.WithAlpha(190)));
            canvas.DrawCircle(side * 22, -52, 20, Brush.Fill(Coral.Dark));
            canvas.DrawCircle(side * 22, -52, 16, Brush.Fill(White));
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
