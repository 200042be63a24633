/*
 * Draws one coin from stacked discs and a star, and builds the groups by placing that drawing
 * several times. Coin works in a space 100 units across around the origin, and the other methods
 * hand it to Part, which moves, turns and shrinks it and gives it a shadow. Later shapes cover
 * earlier ones, so the order of calls decides which coin lies in front.
 */
using Art.Look;
using SkiaSharp;

namespace Art.Icons;

/// <summary>Our coin, a star pressed into gold, and piles of it.</summary>
static class Coins
{
    public static void Coin(SKCanvas canvas)
    {
        canvas.DrawCircle(0, 0, 50, Brush.Fill(Palette.Rgb(0x9A4B07)));
        canvas.DrawCircle(0, 0, 46.5f, Brush.Fall(-50, 50, Palette.Rgb(0xF39A12), Palette.Rgb(0xCF6F08)));
        canvas.DrawCircle(0, -2.5f, 44, Brush.Fall(-50, 50, Palette.Rgb(0xFFF08C), Palette.Rgb(0xFFC628), Palette.Rgb(0xFFAE12)));
        canvas.DrawCircle(0, -2.5f, 34, Brush.Fall(-35, 35, Palette.Rgb(0xE98A0C), Palette.Rgb(0xFFB21C)));
        canvas.DrawCircle(0, -.5f, 32, Brush.Fall(-35, 35, Palette.Rgb(0xF9A516), Palette.Rgb(0xFFC42B)));

        using var star = Shapes.Star(0, -.5f, 23.5f, 13.5f);
        // The dark star goes first and 3 units lower, so that it shows mainly as an edge below the
        // bright one.
        canvas.At(0, 3, () => canvas.DrawPath(star, Brush.Fill(Palette.Rgb(0xC96A06)).Rounded(6.5f)));
        canvas.DrawPath(star, Brush.Fall(-25, 25, Palette.Rgb(0xFFFBD0), Palette.Rgb(0xFFD84A)).Rounded(6));
        canvas.DrawArc(new(-39.5f, -42, 39.5f, 37), 200, 62, false, Brush.Line(Palette.White.WithAlpha(210), 4.5f));
    }

    public static void Pair(SKCanvas canvas)
    {
        canvas.Part(-17, -5, 66, Coin, -10);
        canvas.Part(17, 7, 66, Coin, 8);
    }

    public static void Pile(SKCanvas canvas)
    {
        canvas.Part(-21, 18, 58, Coin, -12);
        canvas.Part(21, 18, 58, Coin, 12);
        canvas.Part(0, -17, 62, Coin);
    }

    public static void Heap(SKCanvas canvas)
    {
        foreach (var (x, y, turn) in new[] { (-30f, 24f, -16f), (30f, 24f, 16f), (0f, 28f, 0f), (-17f, 0f, -9f), (17f, 0f, 9f) })
            canvas.Part(x, y, 42, Coin, turn);
        canvas.Part(0, -26, 46, Coin);
    }
}
