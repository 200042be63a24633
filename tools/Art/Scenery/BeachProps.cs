/*
 * Draws a palm, hut, lighthouse, surfboard, sandcastle and starfish with vector shapes. Each
 * public method paints straight onto the canvas it gets, around the origin and with negative y
 * going up, so the caller moves and scales the canvas first. Parts are painted from back to front,
 * and many shapes get a wide dark line first, whose inner half the fill then hides. Striped shares
 * this for the striped things, and Frond draws one leaf for Palm.
 */
using Art.Look;
using Art.Toys;
using SkiaSharp;
using static Art.Look.Palette;

namespace Art.Scenery;

/// <summary>What stands on and around a beach. Each stands on the origin, in pixels of the design.</summary>
static class BeachProps
{
    public static readonly Tone Wood = Seaside.Wood;
    static readonly Tone s_sand = new("sand", 0xFFEBB5, 0xF5C673, 0xD99B45, 0xA66A28);

    /// <summary>About 760 high; its crown hangs to the side by <paramref name="lean"/>.</summary>
    public static void Palm(SKCanvas canvas, float lean)
    {
        const int Rings = 11;
        canvas.GroundShadow(lean * .4f, 6, 420);
        for (int i = 0; i < Rings; i++)
        {
            // Rings narrow from 78 to about 51 and climb 620 / 11, or 56, at a time; being 76
            // high, they overlap.
            float t = i / (float)Rings, width = 78 - 30 * t;
            var ring = Shapes.Around(0, -32, width, 76);
            // The trunk bends as lean * t * t, so its slope is 2 * lean * t / 620, which in
            // degrees is about lean * t / 5.4; that turns each ring along the curve.
            canvas.At(lean * t * t, -620 * t, () =>
            {
                canvas.Round(ring.Grow(4), 22, Brush.Fill(Wood.Dark));
                canvas.Round(ring, 18, Solids.Shade(ring.Left, ring.Right, Wood));
            }, turn: lean * t / 5.4f);
        }

        canvas.At(lean, -630, () =>
        {
            foreach (int turn in new[] { -62, 38, -28, 6 })
            {
                canvas.At(0, 0, () => Frond(canvas), turn);
                canvas.Mirrored(() => canvas.At(0, 0, () => Frond(canvas), turn + 6, scale: .94f));
            }

            foreach (var (x, y) in new[] { (-30, 26), (32, 24), (2, 48) })
            {
                canvas.DrawCircle(x, y, 32, Brush.Fill(Wood.Dark));
                canvas.DrawCircle(x, y, 28, Brush.Radial(x - 10, y - 10, 40, [Wood.Base, Rgb(0x7B421A)]));
            }
        });
    }

    /// <summary>A striped changing hut, 220 wide.</summary>
    public static void Cabin(SKCanvas canvas, Tone tone)
    {
        canvas.GroundShadow(8, 4, 300);
        using var front = Shapes.Polygon(new(-104, 0), new(-104, -220), new(0, -296), new(104, -220), new(104, 0));
        Striped(canvas, front, tone, () =>
        {
            // Seven bands of 29.7 fill the 208 of the front, four painted and three left white, so
            // both edges are coloured.
            for (float x = -104; x < 104; x += 59.4f)
                canvas.DrawRect(x, -300, 29.7f, 300, Brush.Fall(-300, 0, tone.Light, tone.Base));
        });
        Slab.Draw(canvas, Shapes.Box(-42, -164, 84, 160), 16, tone, 6, 4, shadow: false);
        canvas.DrawCircle(22, -78, 7, Brush.Fill(Sun.Light));
        canvas.DrawCircle(0, -216, 23, Brush.Fill(tone.Dark));
        canvas.DrawCircle(0, -216, 18, Brush.Fall(-234, -198, White, Blue.Light));
        // Both dark lines come before both lighter ones, so no rim cuts through the ridge where
        // the slopes meet.
        foreach (var (colour, width) in new[] { (tone.Dark, 34), (tone.Deep, 24) })
        {
            canvas.DrawLine(-122, -210, 0, -302, Brush.Line(colour, width));
            canvas.DrawLine(122, -210, 0, -302, Brush.Line(colour, width));
        }
    }

    public static void Lighthouse(SKCanvas canvas)
    {
        using var tower = Shapes.Polygon(new(-48, 0), new(-30, -210), new(30, -210), new(48, 0));
        Striped(canvas, tower, Coral, () =>
        {
            // The 210 of the tower makes five bands of 42: coral from -168 and from -84, white
            // above, between and below.
            for (float y = -168; y < 0; y += 84) canvas.DrawRect(-50, y, 100, 42, Solids.Shade(-50, 50, Coral));
        });
        canvas.Glow(0, -236, 110, Sun.Light.WithAlpha(200));
        Slab.Draw(canvas, Shapes.Around(0, -236, 42, 44), 6, Sun, 2, 4, shadow: false);
        canvas.Round(Shapes.Around(0, -212, 84, 14), 7, Brush.Fill(Coral.Dark));
        using var roof = Shapes.Polygon(new(-38, -256), new(0, -296), new(38, -256));
        canvas.DrawPath(roof, Brush.Line(Coral.Dark, 7));
        canvas.DrawPath(roof, Solids.Shade(-38, 38, Coral));
    }

    public static void Surfboard(SKCanvas canvas, Tone tone)
    {
        using var outline = new SKPathBuilder();
        outline.MoveTo(-38, 0);
        outline.CubicTo(-66, -150, -56, -280, 0, -350);
        outline.CubicTo(56, -280, 66, -150, 38, 0);
        outline.Close();
        Striped(canvas, outline.Detach(), tone, () =>
        {
            // The two rectangles leave 28 pixels white in the middle. Both are shaded over the
            // full -70 to 70, so the light runs across the whole board.
            canvas.DrawRect(-70, -350, 56, 350, Solids.Shade(-70, 70, tone));
            canvas.DrawRect(14, -350, 56, 350, Solids.Shade(-70, 70, tone));
        });
        canvas.DrawOval(0, 4, 66, 16, Brush.Fall(-12, 20, s_sand.Light, s_sand.Base));
    }

    public static void Sandcastle(SKCanvas canvas)
    {
        canvas.GroundShadow(0, 4, 400);
        canvas.DrawLine(0, -250, 0, -340, Brush.Line(Wood.Dark, 6));
        using var flag = Shapes.Polygon(new(2, -342), new(66, -320), new(2, -298));
        canvas.DrawPath(flag, Brush.Fall(-342, -298, Coral.Light, Coral.Base).Rounded(6));
        // The order matters: the wall covers the foot of the keep, and the side towers cover the
        // ends of the wall.
        foreach (var (x, width, height) in new[] { (0, 110, 236), (0, 230, 110), (-116, 84, 156), (116, 84, 156) })
        {
            // Battlements come before their block, which hides their lowest 11 pixels. Their width
            // stops at 26: a tower of 84 gets about 20, the wall of 230 gets 26.
            for (int i = -1; i <= 1; i++)
                Solids.Block(canvas, Shapes.Around(x + i * width * .37f, -height - 6, Math.Min(width * .24f, 26), 34), s_sand, 5);
            Solids.Block(canvas, Shapes.Box(x - width / 2f, -height, width, height), s_sand, 10, .06f);
            canvas.Round(Shapes.Around(x, -height + 52, 20, 36), 10, Brush.Fill(s_sand.Dark));
        }

        // The gate covers the small window that the loop gave the wall.
        canvas.Round(Shapes.Around(0, -40, 58, 76), 26, Brush.Fill(s_sand.Dark));
    }

    public static void Starfish(SKCanvas canvas, Tone tone)
    {
        using var star = Shapes.Star(0, 0, 46, 19);
        canvas.DrawPath(star, Brush.Line(tone.Deep, 9).Rounded(12));
        canvas.DrawPath(star, Brush.Radial(-6, -6, 48, [tone.Light, tone.Base]).Rounded(12));
        // Integer division puts dots 0 to 4 at 11 from the middle and 5 to 9 at 23, on the same
        // five spokes, since the turn passes 360 degrees.
        for (int i = 0; i < 10; i++)
            canvas.At(0, 0, () => canvas.DrawCircle(0, -11 - i / 5 * 12, 2.8f, Brush.Fill(White.WithAlpha(200))), turn: i * 72);
    }

    /// <summary>A white shape with a dark rim, on which <paramref name="stripes"/> paints.</summary>
    static void Striped(SKCanvas canvas, SKPath shape, Tone tone, Action stripes)
    {
        canvas.DrawPath(shape, Brush.Line(tone.Dark, 9));
        canvas.DrawPath(shape, Brush.Fall(shape.Bounds, White, SheetLow));
        // Save and Restore bound the clip; without them whatever is drawn later would be cut to
        // this shape too.
        canvas.Save();
        canvas.ClipPath(shape, antialias: true);
        stripes();
        canvas.Restore();
    }

    static void Frond(SKCanvas canvas)
    {
        using var outline = new SKPathBuilder();
        outline.MoveTo(0, 0);
        outline.CubicTo(70, -110, 250, -90, 320, 70);
        foreach (var (x, y) in new[] { (246, 22), (238, -8), (218, 14), (160, 4), (156, -26), (134, 2) }) outline.LineTo(x, y);
        outline.QuadTo(70, 0, 0, 18);
        outline.Close();
        using var frond = outline.Detach();
        canvas.DrawPath(frond, Brush.Line(Green.Dark, 8).Rounded(8));
        canvas.DrawPath(frond, Brush.Fall(-70, 50, Green.Light, Green.Base, Green.Deep).Rounded(8));
    }
}
