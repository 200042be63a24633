/*
 * Draws the ball and the icons made from it. Each public method paints round the origin, and all
 * of them lead to the last Ball, which takes the height of the stripe. The variants shrink or move
 * that ball to make room for what they add, so a change to it shows in every icon.
 */
using Art.Look;
using Art.Ui;
using SkiaSharp;
using static Art.Look.Pen;

namespace Art.Icons;

/// <summary>The ball: the cannon's shot, the moves of a level, the game's own face.</summary>
static class Balls
{
    public static void Ball(SKCanvas canvas) => Ball(canvas, stripe: 44);

    /// <summary>The ball as a friend, with a face above its stripe.</summary>
    public static void Face(SKCanvas canvas)
    {
        // The stripe's top edge lies at 62 - 29 = 33 here instead of 15, clear of the mouth, which
        // ends at 23.
        Ball(canvas, stripe: 62);
        foreach (int side in new[] { -1, 1 })
        {
            canvas.DrawOval(side * 12.5f, -3.7f, 9.2f, 12, Brush.Fill(Palette.White));
            canvas.DrawOval(side * 11 + 1, -2.3f, 5.3f, 7.6f, Brush.Fill(Palette.Ink));
            canvas.DrawCircle(side * 11 - 1, -6, 2.3f, Brush.Fill(Palette.White));
            canvas.DrawOval(side * 24, 9.2f, 5.5f, 3.7f, Brush.Fill(Palette.Rgb(0xFF9C8A, 190)));
        }
        using var mouth = Svg("M-9 10 Q0 13.8 9 10 Q6.4 23 0 23 Q-6.4 23 -9 10 Z");
        canvas.DrawPath(mouth, Brush.Fill(Palette.Rgb(0x6A1020)));
    }

    public static void Big(SKCanvas canvas)
    {
        canvas.At(0, 0, () => Ball(canvas), scale: .8f);
        // Each arc starts 17 degrees before a diagonal and sweeps 34, so the first runs from -62
        // to -28, round -45. Gaps of 56 degrees remain between them.
        for (int i = 0; i < 4; i++)
            canvas.DrawArc(new(-48, -48, 48, 48), -62 + i * 90, 34, false, Brush.Line(Palette.Rgb(0xFFF3A0), 4));
    }

    public static void Endless(SKCanvas canvas)
    {
        canvas.At(0, -15, () => Ball(canvas), scale: .68f);
        canvas.Part(0, 27, 62, c => Hearts.Infinity(c, Palette.Grape.Dark, Palette.Rgb(0xFFF3A0)));
    }

    public static void More(SKCanvas canvas)
    {
        canvas.At(-3, -3, () => Ball(canvas), scale: .88f);
        canvas.Part(29, 27, 42, c =>
        {
            Slab.Draw(c, Shapes.Around(0, 0, 88, 88), 32, Palette.Green, 8, 6, shadow: false);
            Glyphs.Plus(c, Palette.Green);
        });
    }

    public static void Pile(SKCanvas canvas)
    {
        // The upper ball comes last and so lies over the two below.
        foreach (var (x, y) in new[] { (-24f, 20f), (24f, 20f), (0f, -19f) }) canvas.Part(x, y, 48, Ball);
    }

    public static void Ball(SKCanvas canvas, float stripe)
    {
        canvas.DrawCircle(0, 0, 48, Brush.Fill(Palette.Rgb(0x7A1A12)));
        SKColor[] shade = [Palette.Rgb(0xFFB08E), Palette.Rgb(0xF75B3C), Palette.Rgb(0xC42A2A), Palette.Rgb(0x861A2A)];
        canvas.DrawCircle(0, 0, 46, Brush.Radial(-16, -21, 74, shade, [0, .38f, .75f, 1]));
        // The stripe is the upper curve of an oval wider than the ball, cut off at the radius of
        // 46. The larger circle beneath stays visible as a rim of 2.
        canvas.Within(new(-46, -46, 46, 46), 46, () => canvas.DrawOval(0, stripe, 58, 29, Brush.Line(Palette.Sheet, 9)));
        canvas.At(-19, -23, () => canvas.DrawOval(0, 0, 11, 6, Brush.Fill(Palette.White.WithAlpha(210))), turn: -38);
    }
}
