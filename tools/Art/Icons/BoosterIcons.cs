/*
 * Draws the bomb and wand icons from shaded shapes round the origin. Barrage places three copies
 * of Bomb, and EndlessBarrage shrinks that group to fit an infinity sign below. Wand lays a Star
 * over a tilted stick. Bomb and Star both keep their highlight at the upper left.
 */
using Art.Look;
using SkiaSharp;
using static Art.Look.Palette;
using static Art.Look.Pen;

namespace Art.Icons;

/// <summary>The boosters other than balls, as they look in a level, and light enough to stand against the night.</summary>
static class BoosterIcons
{
    public static void Barrage(SKCanvas canvas)
    {
        // The rear bomb comes first and the lower two overlap it. Different turns point the fuses
        // apart.
        foreach (var (x, y, size, turn) in new[] { (0f, -9f, 59f, 10f), (-21f, 24f, 58f, -34f), (21f, 24f, 58f, 20f) })
            canvas.Part(x, y, size, c => Bomb(c, turn));
    }

    public static void EndlessBarrage(SKCanvas canvas)
    {
        canvas.At(0, -6, () => Barrage(canvas), scale: .9f);
        canvas.Part(0, 30, 60, Hearts.Infinity);
    }

    public static void Wand(SKCanvas canvas)
    {
        // Stick, bands and end cap are drawn upright and turned together by 42; the star comes
        // afterwards and hides the stick's upper end.
        canvas.At(0, 0, () =>
        {
            Board(canvas, -6.5f, -10, 13, 64, Grape, 6);
            Stroke(canvas, "M-5 20L5 15M-5 32L5 27", White, 3.4f);
            Board(canvas, -8, 43, 16, 13, Sun, 5);
        }, turn: 42);
        canvas.Part(14, -15, 68, Star, turn: 16);
        foreach (var (x, y, size) in new[] { (-31f, -26f, 11f), (35f, 28f, 10f), (10f, 39f, 6f) })
        {
            // Four points with an inner radius of .38 of the outer: a size of 11 gives 4.18, which
            // keeps the points slim.
            using var sparkle = Shapes.Star(x, y, size, size * .38f, 4);
            Outlined(canvas, sparkle, Brush.Fill(Sun.Light), Sun.Deep, 2.4f);
        }
    }

    static void Star(SKCanvas canvas)
    {
        using var star = Shapes.Star(0, 2, 43, 22);
        canvas.DrawPath(star, Brush.Fill(Sun.Dark).Rounded(15));
        canvas.DrawPath(star, Brush.Radial(-12, -14, 62, [Rgb(0xFFF8C4), Sun.Light, Sun.Base, Sun.Deep]).Rounded(9));
        canvas.At(-11, -12, () => canvas.DrawOval(0, 0, 8, 4.5f, Brush.Fill(White.WithAlpha(220))), turn: -45);
    }

    /// <param name="turn">Of the fuse alone: the light stays at the upper left.</param>
    static void Bomb(SKCanvas canvas, float turn)
    {
        // The fuse group turns round the bomb's centre and is drawn before the body. The collar
        // spans -46 to -32, so the circle of 38.5 hides its lower part and it seems to sit in the
        // bomb.
        canvas.At(0, 0, () =>
        {
            Stroke(canvas, "M0-44Q0-53 6-56", Sheet, 5, Sun.Dark);
            Board(canvas, -11, -46, 22, 14, Sun, 4);
            using var spark = Shapes.Star(8, -57, 13, 6, 7);
            Outlined(canvas, spark, Brush.Radial(8, -57, 12, [White, Sun.Light, Sun.Base]), Coral.Base, 2.6f);
        }, turn);
        canvas.DrawCircle(0, 0, 38.5f, Brush.Fill(Grape.Dark));
        SKColor[] shade = [Grape.Light, Grape.Base, Grape.Deep, Grape.Dark];
        canvas.DrawCircle(0, 0, 35.5f, Brush.Radial(-12, -16, 58, shade, [0, .34f, .7f, 1]));
        // From 15 to 85 degrees, clockwise from the right: a faint reflection at the lower right,
        // opposite the highlight.
        canvas.DrawArc(new(-30, -30, 30, 30), 15, 70, false, Brush.Line(Grape.Light.WithAlpha(130), 3.5f));
        canvas.At(-14, -17, () => canvas.DrawOval(0, 0, 10, 5.5f, Brush.Fill(White.WithAlpha(220))), turn: -38);
    }
}
