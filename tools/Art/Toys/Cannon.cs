/*
 * Paints the toy cannon in layers from back to front: carriage, barrel, then the wheel over both.
 * FromTheSide moves the canvas for each part, so Barrel and Wheel draw around their own origin and
 * take their measures as arguments. Barrel calls Ring for its gold bands, which rely on the same
 * upright position before the turn.
 */
using Art.Look;
using SkiaSharp;

namespace Art.Toys;

/// <summary>The toy cannon from the side.</summary>
static class Cannon
{
    static readonly Tone s_wood = new("wheel", 0xF1B36A, 0xC87A38, 0x8E4C1E, 0x5E2F10);
    static readonly Tone s_gold = new("gold", 0xFFF3A6, 0xFFC02B, 0xCC720C, 0x8A4306);

    public static void FromTheSide(SKCanvas canvas)
    {
        using var carriage = Shapes.Polygon(new(-48, 38), new(-45, 28), new(4, 4), new(17, 13), new(15, 31), new(-28, 39));
        // The outline goes first and the fill covers its inner half, so about 1.7 of the 3.4 stays
        // visible around the shape.
        canvas.DrawPath(carriage, Brush.Line(s_wood.Dark, 3.4f));
        canvas.DrawPath(carriage, Brush.Fall(4, 39, s_wood.Light, s_wood.Base, s_wood.Deep));
        // Barrel draws straight up; the turn of 45 degrees points it up and to the right, with the
        // muzzle about 45 across and 45 above the breech.
        canvas.At(-13, 17, () => Barrel(canvas, 64, 41, 31), turn: 45);
        canvas.At(2, 20, () => Wheel(canvas, 21));
    }

    static void Wheel(SKCanvas canvas, float radius)
    {
        canvas.DrawCircle(0, 0, radius + 1.6f, Brush.Fill(s_wood.Dark));
        canvas.DrawCircle(0, 0, radius, Brush.Fall(-radius, radius, s_wood.Light, Palette.Rgb(0xB0642A), Palette.Rgb(0x85451A)));
        // Each disc covers the middle of the one before, so the order from large to small leaves
        // the rim standing.
        canvas.DrawCircle(0, 0, radius * .7f, Brush.Fall(-radius, radius, s_wood.Dark, Palette.Rgb(0x8A4A1C)));
        // Spokes reach .72 of the radius, a little over the rim's inner edge at .7, so no gap
        // shows. Starting at 15 degrees, none of the six lies level or upright.
        for (int i = 0; i < 6; i++)
            canvas.At(
                0, 0, () => canvas.DrawLine(0, 0, radius * .72f, 0, Brush.Line(s_wood.Light, radius * .17f)), turn: i * 60 + 15);
        canvas.DrawCircle(0, 0, radius * .29f, Brush.Fill(Palette.Sun.Dark));
        canvas.DrawCircle(0, 0, radius * .23f, Brush.Fall(-radius * .25f, radius * .25f, s_gold.Light, s_gold.Base, s_gold.Deep));
    }

    /// <summary>The breech lies at the origin, the muzzle above it.</summary>
    static void Barrel(SKCanvas canvas, float length, float breech, float muzzle)
    {
        using var body = new SKPathBuilder();
        body.MoveTo(-breech / 2, 0);
        body.CubicTo(-breech / 2, -length * .4f, -muzzle / 2, -length * .6f, -muzzle / 2, -length);
        body.LineTo(muzzle / 2, -length);
        body.CubicTo(muzzle / 2, -length * .6f, breech / 2, -length * .4f, breech / 2, 0);
        // The half ellipse runs from the right side through the bottom to the starting point on
        // the left. The sides leave the breech upright, so they pass into it without a corner.
        body.ArcTo(new(-breech / 2, -breech * .42f, breech / 2, breech * .42f), 0, 180, false);
        body.Close();
        using var outline = body.Detach();
        canvas.DrawPath(outline, Brush.Line(Palette.Blue.Dark, 3.4f));
        canvas.DrawPath(outline, Solids.Shade(-breech / 2, breech / 2, Palette.Blue));
        var shine = Brush.Line(Palette.White.WithAlpha(150), breech * .06f);
        canvas.DrawLine(-breech * .27f, -length * .18f, -muzzle * .29f, -length * .72f, shine);

        Ring(canvas, -length * .02f, breech * 1.06f, breech * .16f);
        Ring(canvas, -length * .46f, breech * .95f, breech * .13f);
        // Centred on the muzzle's edge, this band reaches about 5.3 beyond the barrel and hides
        // its flat end.
        Ring(canvas, -length, muzzle * 1.28f, breech * .26f);
        // At .24 of the length the star sits clear between the first two bands.
        using var star = Shapes.Star(0, -length * .24f, breech * .14f, breech * .075f);
        canvas.DrawPath(star, Brush.Fill(Palette.Rgb(0xFFE36A)).Rounded(1.6f));
    }

    static void Ring(SKCanvas canvas, float y, float width, float height)
    {
        var ring = Shapes.Around(0, y, width, height);
        canvas.Round(ring.Grow(1.6f), height * .45f, Brush.Fill(s_gold.Dark));
        canvas.Round(ring, height * .4f, Solids.Shade(ring.Left, ring.Right, s_gold));
    }
}
