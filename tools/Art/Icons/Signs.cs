/*
 * Draws signs of the interface in a space 100 units across, painting layers from back to front.
 * NoAds reuses Video, NoAdsForAWhile reuses NoAds, and the stall reuses the coin, so changes carry
 * over. The players and the stopwatch come from Emoji, which loads a picture at its first use and
 * may have to rasterise it then.
 */
using Art.Look;
using SkiaSharp;
using static Art.Look.Pen;

namespace Art.Icons;

/// <summary>Video, no ads, players, and the shop's market stall.</summary>
static class Signs
{
    static readonly SKColor s_wood = Palette.Rgb(0x5E2F10);

    /// <summary>A rewarded video: a piece of film with a play sign.</summary>
    public static void Video(SKCanvas canvas)
    {
        canvas.Round(Shapes.Box(-48, -37, 96, 74), 18, Brush.Fill(Palette.Ink));
        canvas.Round(Shapes.Box(-44, -33, 88, 66), 14, Brush.Fall(-33, 33, Palette.White, Palette.Rgb(0xD5E2FA)));
        canvas.Round(
            Shapes.Box(-28, -26, 56, 52), 9, Brush.Fall(-25, 25, Palette.Grape.Light, Palette.Grape.Base, Palette.Grape.Deep));
        // The holes step by 17 and are 9 high, which leaves 8 between them.
        foreach (float y in new[] { -21, -4, 13 })
        {
            canvas.Round(Shapes.Box(-40, y, 8, 9), 2.5f, Brush.Fill(Palette.Ink));
            canvas.Round(Shapes.Box(32, y, 8, 9), 2.5f, Brush.Fill(Palette.Ink));
        }
        using var play = Shapes.Polygon(new(-9, -13), new(14, 0), new(-9, 13));
        canvas.DrawPath(play, Brush.Line(Palette.Grape.Dark, 13));
        canvas.DrawPath(play, Brush.Fill(Palette.White).Rounded(6));
    }

    public static void NoAds(SKCanvas canvas)
    {
        canvas.At(0, 0, () => Video(canvas), scale: .76f);
        // Ring and bar are drawn together in each pass, dark first, so the two merge into one
        // shape with a rim of (15 - 9) / 2 = 3.
        foreach (var (colour, width) in new[] { (Palette.Coral.Dark, 15f), (Palette.Coral.Base, 9f) })
        {
            canvas.DrawCircle(0, 0, 42, Brush.Line(colour, width));
            // 29.7 is 42 times the cosine of 45 degrees, so the bar ends on the middle of the
            // ring.
            canvas.DrawLine(-29.7f, -29.7f, 29.7f, 29.7f, Brush.Line(colour, width));
        }
    }

    public static void NoAdsForAWhile(SKCanvas canvas)
    {
        NoAds(canvas);
        canvas.Part(33, 29, 46, c => Emoji.Draw(c, "stopwatch"));
    }

    /// <summary>Two heads, for the number of players.</summary>
    public static void Players(SKCanvas canvas)
    {
        canvas.Part(20, -14, 62, head => Emoji.Draw(head, "fox"));
        canvas.Part(-15, 12, 72, head => Emoji.Draw(head, "panda"));
    }

    public static void Stall(SKCanvas canvas)
    {
        canvas.Round(Shapes.Box(-40, -20, 80, 64), 8, Brush.Fill(s_wood));
        canvas.Round(Shapes.Box(-37, -20, 74, 61), 6, Brush.Fall(-20, 44, Palette.Rgb(0xFFF1CF), Palette.Rgb(0xF3CF93)));
        canvas.DrawRect(Shapes.Box(-31, -10, 62, 27), Brush.Fall(-8, 18, Palette.Rgb(0x8A4A1C), Palette.Rgb(0xB0642A)));
        foreach (float x in new[] { -14, 13 }) canvas.At(x, 6, () => Coins.Coin(canvas), scale: .21f);
        // The counter follows the coins and hides their feet: a coin of radius 50 * .21 = 10.5 at
        // y 6 reaches 16.5, and the counter starts at 14.
        canvas.Round(Shapes.Box(-42, 14, 84, 14), 5, Brush.Fill(s_wood));
        canvas.Round(Shapes.Box(-40, 15, 80, 11), 4, Brush.Fall(15, 27, Palette.Rgb(0xF8C98A), Palette.Rgb(0xC87A38)));
        Awning(canvas);
    }

    static void Awning(SKCanvas canvas)
    {
        canvas.Round(Shapes.Box(-48, -45, 96, 22), 8, Brush.Fill(Palette.Coral.Dark));
        for (int i = 0; i < 5; i++) canvas.DrawCircle(-37 + i * 18.5f, -18, 12, Brush.Fill(Palette.Coral.Dark));
        for (int i = 0; i < 5; i++)
        {
            float x = -46 + i * 18.4f;
            var cloth = i % 2 == 0
                ? Brush.Fall(-43, -8, Palette.Coral.Light, Palette.Coral.Base)
                : Brush.Fall(-43, -8, Palette.White, Palette.Rgb(0xDDE6F5));
            // Invariant formatting keeps the decimal point in x, since a comma would split the
            // number in SVG notation. The arc's radius is half the strip's 18.4, which gives a
            // round foot.
            using var strip = Svg(FormattableString.Invariant($"M{x} -43 h18.4 v26 a9.2 9.2 0 0 1 -18.4 0 z"));
            canvas.DrawPath(strip, cloth);
        }
        canvas.DrawLine(-41, -39, 41, -39, Brush.Line(Palette.White.WithAlpha(150), 3));
    }
}
