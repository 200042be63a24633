/*
 * Draws the coin packs of the shop, along with the coin heaps and the open chest that the bundles
 * use too. Mound piles tilted coins into a triangle, and Stack builds a column of flat ones from
 * the bottom up. The packs paint what lies inside or behind first, then the container, then loose
 * coins and sparkles. Chest takes its contents as a callback, because they belong between its lid
 * and its front.
 */
using Art.Icons;
using Art.Look;
using SkiaSharp;
using static Art.Look.Pen;

namespace Art.Features;

/// <summary>The coin packs, from a handful to a boatload.</summary>
sealed partial class Shop
{
    static void Handful(SKCanvas canvas)
    {
        Ground(canvas, 66, 36);
        Stack(canvas, 10, 30, 4);
        canvas.Part(-14, 20, 34, Coins.Coin, -12);
        Sparkle(canvas, 22, -4, 6);
    }

    static void Stacks(SKCanvas canvas)
    {
        Ground(canvas, 90, 39);
        // The tall stack stands 8 higher than its neighbours and comes first, so they overlap its
        // foot and it seems further back.
        Stack(canvas, 0, 24, 9);
        Stack(canvas, -25, 32, 5);
        Stack(canvas, 25, 32, 6);
        canvas.Part(-1, 25, 33, Coins.Coin, 10);
        Sparkle(canvas, 22, -22, 7);
        Sparkle(canvas, -32, -3, 5);
    }

    static void Sack(SKCanvas canvas)
    {
        Ground(canvas, 96);
        // The coins go in before the sack, which covers their lower part. The gathered neck and
        // then the cord follow, so that the cord hides the joint between them.
        Mound(canvas, 0, -17, 3, 17);
        Outlined(canvas, "M-18 -8 C-44 12 -38 41 -16 41 L16 41 C38 41 44 12 18 -8Z", Palette.Mint);
        Outlined(canvas, "M-17 -5 L-27 -19 Q-18 -15 -10 -17 Q0 -12 10 -17 Q18 -15 27 -19 L17 -5Z", Palette.Mint);
        Stroke(canvas, "M-18 -5 Q0 0 18 -5 M13 -3 Q22 2 21 10", Palette.Sun.Light, 3, Palette.Sun.Dark);
        Stroke(canvas, "M-22 6 Q-29 14 -29 23", Palette.White.WithAlpha(150), 2.6f);
        canvas.Part(0, 20, 27, Coins.Coin);
        Stack(canvas, 36, 38, 3, 13);
        canvas.Part(-36, 33, 22, Coins.Coin, -14);
        Sparkle(canvas, 24, -32, 7);
    }

    static void Barrel(SKCanvas canvas)
    {
        Ground(canvas, 104);
        Mound(canvas, 0, -18, 4, 18);
        Outlined(canvas, "M-27 -14 Q-38 14 -27 40 Q0 46 27 40 Q38 14 27 -14 Q0 -9 -27 -14Z", s_wood);
        Stroke(canvas, "M-15 -11 Q-21 14 -15 42 M0 -10 V43 M15 -11 Q21 14 15 42", s_wood.Deep, 1.3f);
        // The hoops come after the staves and cross over them, reaching a little beyond the
        // barrel's top and bottom corners.
        Stroke(canvas, "M-30 -4 Q0 3 30 -4 M-30 30 Q0 37 30 30", Palette.Blue.Light, 4.4f, Palette.Blue.Dark);
        canvas.Part(0, 16, 21, Coins.Coin);
        Stack(canvas, -39, 39, 6, 13);
        Stack(canvas, 40, 38, 4, 13);
        canvas.Part(27, 36, 21, Coins.Coin, 12);
        Sparkle(canvas, -27, -36, 7);
        Sparkle(canvas, 38, -14, 5);
    }

    static void Strongbox(SKCanvas canvas)
    {
        Chest(canvas, Palette.Coral, () => Mound(canvas, 0, 2, 6, 18));
        Stack(canvas, -42, 41, 4, 12);
        canvas.Part(41, 35, 21, Coins.Coin, 14);
        canvas.Part(27, 39, 17, Coins.Coin, -8);
        Sparkle(canvas, 43, -26, 8);
        Sparkle(canvas, -44, -12, 6);
    }

    static void Boat(SKCanvas canvas)
    {
        Stroke(canvas, "M24 10 V-46", s_wood.Base, 2.6f, s_wood.Dark);
        Outlined(canvas, "M27 -44 Q52 -28 51 -3 L27 -6Z", Palette.Coral);
        Stroke(canvas, "M28 -28 L42 -27 M28 -15 L48 -13", Palette.Sheet, 4);
        // Seven across gives 27 coins; the hull drawn later hides the lower ones, as it does the
        // foot of the mast.
        Mound(canvas, -6, 10, 7, 18);
        canvas.Part(-8, -35, 28, c => Emoji.Draw(c, "crown"), -10);
        canvas.Part(22, 3, 19, c => Emoji.Draw(c, "gem-stone"), 16);
        Outlined(canvas, "M-52 8 Q0 20 52 8 Q47 38 28 41 L-28 41 Q-47 38 -52 8Z", s_wood);
        Stroke(canvas, "M-46 24 Q0 33 46 24", s_wood.Deep, 1.3f);
        Stroke(canvas, "M-51 9 Q0 21 51 9", Palette.Coral.Base, 4.5f, Palette.Coral.Dark);
        canvas.DrawCircle(0, 25, 6.5f, Brush.Line(s_wood.Dark, 6.6f));
        canvas.DrawCircle(0, 25, 6.5f, Brush.Line(Palette.White, 4.4f));
        // Four coral bands of 20 degrees sit on the diagonals of the lifebuoy: the first runs from
        // 35 to 55.
        for (int i = 0; i < 4; i++)
            canvas.DrawArc(Shapes.Around(0, 25, 13, 13), i * 90 + 35, 20, false, Brush.Line(Palette.Coral.Base, 4.2f));
        // The water is painted after the hull and covers its bottom edge at 41, so the boat floats
        // in it.
        Outlined(canvas, "M-52 42 Q-44 32 -35 39 T-17 39 T0 39 T17 39 T35 39 Q45 32 52 42 Q0 53 -52 42Z", Palette.Blue);
        Sparkle(canvas, -38, -20, 8);
        Sparkle(canvas, 12, -24, 5);
    }

    /// <summary>An open chest; its contents are drawn between lid and front.</summary>
    static void Chest(SKCanvas canvas, Tone tone, Action contents)
    {
        Ground(canvas, 106);
        Outlined(canvas, "M-37 2 L-40 -28 Q-39 -42 -24 -42 L24 -42 Q39 -42 40 -28 L37 2Z", tone);
        canvas.Round(Shapes.Box(-33, -35, 66, 38), 8, Brush.Fall(-35, 0, tone.Dark, tone.Deep));
        // The glow lies on the dark inside but behind the contents, so it shines out around them.
        canvas.DrawCircle(0, -10, 24, Brush.Soft(Palette.Sun.Light.WithAlpha(220), 7));
        // Contents should reach below 7, where the front begins, or a gap shows; a mound at 2 with
        // coins of 18 reaches 11.
        contents();
        Board(canvas, -37, 7, 74, 34, tone, 5);
        Stroke(canvas, "M-36 22 H36 M-36 31 H36", tone.Deep, 1.1f);
        Board(canvas, -30, 7, 9, 34, Palette.Sun, 1);
        Board(canvas, 21, 7, 9, 34, Palette.Sun, 1);
        // This lip covers the front's upper edge and the tops of both straps, and the lock then
        // goes over it.
        Board(canvas, -40, 5, 80, 8, Palette.Sun);
        Board(canvas, -8, 8, 16, 19, Palette.Sun, 5);
        canvas.DrawCircle(0, 15, 2.7f, Brush.Fill(Palette.Sun.Dark));
        Stroke(canvas, "M0 15 V21", Palette.Sun.Dark, 2.4f);
    }

    /// <summary>Rows of coins that get shorter towards the top; y is the lowest row.</summary>
    public static void Mound(SKCanvas canvas, float x, float y, int across, float size)
    {
        // Seeding with the width gives mounds of the same width the same tilts and offsets.
        var random = new Random(across);
        // The top row has two coins, and rows are drawn downwards so that lower coins overlap
        // higher ones. A width of 4 gives 2 + 3 + 4 = 9 coins; a width of 1 gives none.
        for (int row = across - 2; row >= 0; row--)
        {
            int count = across - row;
            for (int i = 0; i < count; i++)
            {
                // Coins are spaced at two thirds of their size around x, so neighbours overlap:
                // four coins of 19 sit at -18.8, -6.3, 6.3 and 18.8. Rows rise by .4 of the size,
                // plus a random lift below 2.5.
                float left = (i - (count - 1) / 2f) * size * .66f, up = row * size * .4f + random.NextSingle() * 2.5f;
                canvas.Part(x + left, y - up, size, Coins.Coin, random.Next(-35, 35));
            }
        }
    }

    /// <summary>Coins that lie on each other; y is the lowest.</summary>
    public static void Stack(SKCanvas canvas, float x, float y, int count, float radius = 16)
    {
        // The view is from slightly above, so a face is an oval .4 as high as it is wide; a radius
        // of 16 gives a depth of 6.4 and a coin 4.96 thick.
        float depth = radius * .4f, height = radius * .31f;
        for (int i = 0; i < count; i++)
        {
            // The sine shifts coins sideways by at most .07 of the radius, without a random
            // generator. The lowest face lies one thickness above y; with four coins of radius 16
            // the topmost is 19.8 above it.
            float middle = x + MathF.Sin(i * 2.3f) * radius * .07f, top = y - (i + 1) * height;
            // The box spans the upper and lower ovals of the coin, so its rounded corners follow
            // both and leave straight sides one thickness high.
            var edge = new SKRect(middle - radius, top - depth, middle + radius, top + height + depth);
            canvas.DrawRoundRect(edge.Grow(1), radius + 1, depth + 1, Brush.Fill(Palette.Sun.Dark));
            canvas.DrawRoundRect(edge, radius, depth,
                Brush.Slope(new(edge.Left, 0), new(edge.Right, 0),
                    [Palette.Sun.Base, Palette.Sun.Light, Palette.Sun.Base, Palette.Sun.Deep]));
            // The face covers the upper part of the edge, and the next coin covers most of this
            // face, so the order must run upwards.
            canvas.DrawOval(
                middle, top, radius, depth, Brush.Fall(top - depth, top + depth, Palette.Rgb(0xFFF6B0), Palette.Sun.Light));
            canvas.DrawOval(middle, top, radius * .68f, depth * .62f, Brush.Fill(Palette.Sun.Base));
        }
    }
}
