/*
 * Draws two seaside scenes and three icons for a level that ends without a win. Sprites names each
 * picture and hands over its drawing method, which then does the painting on the canvas it
 * receives. The scenes paint from back to front inside Seaside.Framed: sky, sea, sand, then props.
 * Both faces begin with Eyes, which paints the whole ball too, and then add a mouth and a Drop on
 * top. Positions in the scenes are fixed numbers fitted to the 804 by 400 size.
 */
using Art.Atlas;
using Art.Icons;
using Art.Look;
using Art.Toys;
using SkiaSharp;
using static Art.Look.Pen;

namespace Art.Features;

/// <summary>The ends of a level that was not won: the mascot, sad at sunset or worried beside a white flag.</summary>
sealed class TryAgain : FeatureArt
{
    /// <summary>
    /// Also colours the brows in Eyes, so a change here alters more than the mouths.
    /// </summary>
    static readonly SKColor s_mouth = Palette.Rgb(0x6A1020);

    protected override IEnumerable<Picture> Sprites() =>
    [
        new("sunset", 804, 400, Sunset),
        new("white-flag", 804, 400, WhiteFlag),
        Icon.Make("sad", Sad, 2),
        Icon.Make("worried", Worried, 2),
        Icon.Make("heart-lost", LostHeart),
    ];

    static void Sunset(SKCanvas canvas, SKRect body) => Seaside.Framed(canvas, body, () =>
    {
        Seaside.Sky(canvas, body, 210, Seaside.Evening);
        Seaside.Sun(canvas, 196, 196, 52);
        Seaside.Cloud(canvas, 250, 66, .65f);
        Seaside.Cloud(canvas, 660, 60, .8f);
        Seaside.Sea(canvas, body, 210);
        // The sun's glitter on the water: each line is 13 lower and 18 shorter than the last, so
        // the widths run 80, 62, 44, 26. The midpoint stays at 196, the sun's x; move both
        // together.
        for (int i = 0; i < 4; i++)
            canvas.DrawLine(156 + i * 9, 220 + i * 13, 236 - i * 9, 220 + i * 13, Brush.Line(Palette.Sun.Light, 5));
        Seaside.Sand(canvas, body, 284);
        canvas.Part(56, 214, 230, c => Emoji.Draw(c, "palm-tree"));
        Seaside.Table(canvas, 668, 262, 170, 82);
        canvas.Part(672, 224, 80, Rounds.Can);
        canvas.Part(574, 356, 60, c => Blocks.Colour(c, Palette.Blue), turn: -18);
        canvas.Part(756, 368, 54, c => Blocks.Colour(c, Palette.Pink), turn: 24);
        canvas.Part(196, 352, 64, c => Emoji.Draw(c, "crab"));
        // Centred at 402, half the width. This scene paints only the shadow there, not a figure.
        Seaside.Shadow(canvas, 402, 362, 230);
    });

    static void WhiteFlag(SKCanvas canvas, SKRect body) => Seaside.Framed(canvas, body, () =>
    {
        Seaside.Sky(canvas, body, 210, Seaside.Noon);
        Seaside.Cloud(canvas, 330, 56, .6f);
        Seaside.Cloud(canvas, 712, 70, .8f);
        Seaside.Sea(canvas, body, 210);
        Seaside.Sand(canvas, body, 284);
        Seaside.Shadow(canvas, 108, 352, 90);
        // The origin is the foot of the pole, on its shadow, so heights are negative and the turn
        // tilts pole, cloth and knob as one.
        canvas.At(108, 352, () =>
        {
            using var cloth = Svg("M0 -250 C40 -272 70 -228 116 -250 L112 -172 C70 -150 40 -194 0 -172 Z");
            // The wide grey line goes first; the fill then covers its inner half and leaves a rim
            // of 4. The pole is built likewise, 16 under 9, which leaves 3.5 on each side.
            canvas.DrawPath(cloth, Brush.Line(Palette.Grey.Dark, 8));
            canvas.DrawPath(cloth, Brush.Slope(new(0, 0), new(116, 0), [Palette.White, Palette.Grey.Light, Palette.White]));
            canvas.DrawLine(0, 0, 0, -262, Brush.Line(Palette.Rgb(0x5E2F10), 16));
            canvas.DrawLine(0, 0, 0, -262, Brush.Line(Palette.Rgb(0xE79C50), 9));
            canvas.DrawCircle(0, -268, 13, Brush.Fill(Palette.Sun.Dark));
            canvas.DrawCircle(0, -268, 9.5f, Brush.Fill(Palette.Sun.Light));
        }, turn: -7);
        canvas.Part(736, 360, 46, c => Emoji.Draw(c, "spiral-shell"), turn: 20);
        Seaside.Shadow(canvas, 332, 362, 230);
        Seaside.Shadow(canvas, 596, 356, 130);
    });

    static void LostHeart(SKCanvas canvas)
    {
        Hearts.Empty(canvas);
        Hearts.Crack(canvas, Palette.Grey.Dark);
    }

    static void Sad(SKCanvas canvas)
    {
        // Must come first: it paints the ball, which would cover a mouth or drop drawn earlier.
        Eyes(canvas, look: new(0, 2));
        // The control point lies above the ends, so the curve peaks at y 16 while the corners hang
        // at 20, which makes the frown.
        using var mouth = Svg("M-8 20 Q0 12 8 20");
        canvas.DrawPath(mouth, Brush.Line(s_mouth, 3.6f));
        Drop(canvas, -19, 13);
        canvas.At(24, -31, () =>
        {
            // The grown shape lies underneath and shows as a thin rim round the plaster.
            canvas.Round(Shapes.Around(0, 0, 28, 11).Grow(1), 6, Brush.Fill(Palette.Rgb(0xA65F2A)));
            canvas.Round(Shapes.Around(0, 0, 28, 11), 5, Brush.Fill(Palette.Rgb(0xFFDDA6)));
            canvas.Round(Shapes.Around(0, 0, 9, 8), 2, Brush.Fill(Palette.Sheet));
        }, turn: 36);
    }

    static void Worried(SKCanvas canvas)
    {
        Eyes(canvas, look: new(2.6f, 0));
        canvas.DrawOval(1, 18, 5, 6, Brush.Fill(s_mouth));
        canvas.DrawOval(1, 21, 3, 2.2f, Brush.Fill(Palette.Coral.Light));
        Drop(canvas, 31, -20);
    }

    /// <summary>
    /// Only pupils and their glints follow look. With 2.6 across, the pupils sit at -8.9 and 14.1
    /// while the whites stay at -12.5 and 12.5, so both eyes glance the same way.
    /// </summary>
    static void Eyes(SKCanvas canvas, SKPoint look)
    {
        Balls.Ball(canvas, stripe: 62);
        foreach (int side in new[] { -1, 1 })
        {
            canvas.DrawOval(side * 12.5f, -3.7f, 9.2f, 11.5f, Brush.Fill(Palette.White));
            canvas.DrawOval(side * 11.5f + look.X, -2.8f + look.Y, 5.8f, 7.6f, Brush.Fill(Palette.Ink));
            canvas.DrawCircle(side * 11.5f + look.X - 2, -6.2f + look.Y, 2.4f, Brush.Fill(Palette.White));
            canvas.DrawCircle(side * 11.5f + look.X + 2, .6f + look.Y, 1.2f, Brush.Fill(Palette.White));
            // The inner end is 5 higher than the outer one, and side mirrors it, which gives the
            // troubled slant.
            canvas.DrawLine(side * 6.5f, -22, side * 19, -17, Brush.Line(s_mouth, 3.2f));
            canvas.DrawOval(side * 25, 10, 5.5f, 3.7f, Brush.Fill(Palette.Rgb(0xFF9C8A, 190)));
        }
    }

    static void Drop(SKCanvas canvas, float x, float y) => canvas.At(x, y, () =>
    {
        // The tip is at -7 and the round foot ends at 7.5, so the fade from -7 to 8 spans the
        // whole drop.
        using var drop = Svg("M0 -7 C2 -3 4.5 0 4.5 3 A4.5 4.5 0 0 1 -4.5 3 C-4.5 0 -2 -3 0 -7 Z");
        canvas.DrawPath(drop, Brush.Line(Palette.Blue.Deep, 1.6f));
        canvas.DrawPath(drop, Brush.Fall(-7, 8, Palette.White, Palette.Blue.Light));
    });
}
