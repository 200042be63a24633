/*
 * Draws the bundle pictures of the shop: a pail, a bag, a chest, a wrapped gift, and a tipped pail
 * with a crab and a question mark. Contents are painted first and the front of the container after
 * them, so that they seem to stand inside; loose items and sparkles follow. Pail and EmptyPail
 * share PailFront, while Mound, Stack and Chest come from the coin pictures of the same class.
 */
using Art.Icons;
using Art.Look;
using SkiaSharp;
using static Art.Look.Pen;

namespace Art.Features;

/// <summary>What the bundles come in.</summary>
sealed partial class Shop
{
    /// <summary>
    /// The pail narrows from 58 at the top to 44 near the bottom, with y growing downwards.
    /// </summary>
    const string PailBody = "M-29 -6 L-22 38 Q0 45 22 38 L29 -6Z";

    static void Pail(SKCanvas canvas)
    {
        Ground(canvas, 88);
        canvas.Part(22, -24, 42, c => Emoji.Draw(c, "rocket"), -18);
        canvas.Part(-23, -23, 40, BoosterIcons.Wand, -66);
        // Four coins across makes rows of 2, 3 and 4; the pail's front then cuts off the lowest.
        Mound(canvas, 0, -9, 4, 19);
        PailFront(canvas);
        canvas.Part(-33, 33, 22, Coins.Coin, -14);
        canvas.Part(34, 31, 25, Balls.Ball);
        Sparkle(canvas, 0, -40, 6);
    }

    static void BeachBag(SKCanvas canvas)
    {
        // The outline is needed twice, once to draw the bag and once as the area for its stripes.
        const string Body = "M-38 -4 L-32 36 Q-31 42 -24 42 L24 42 Q31 42 32 36 L38 -4Z";
        Ground(canvas, 102);
        canvas.Part(28, -24, 46, c => Emoji.Draw(c, "rocket"), -14);
        canvas.Part(-30, -23, 44, BoosterIcons.Wand, -66);
        Mound(canvas, 0, -8, 5, 19);
        Outlined(canvas, Body, Palette.Mint);
        using var body = Svg(Body);
        // The stripes run from -40 to 40, wider than the bag, so they have to be drawn through
        // Inside.
        Inside(canvas, body, () => Stroke(canvas, "M-40 11 Q0 16 40 11 M-40 28 Q0 33 40 28", Palette.Sheet, 8));
        Board(canvas, -40, -7, 80, 8, Palette.Mint);
        Stroke(canvas, "M-19 2 C-19 34 19 34 19 2", s_wood.Light, 3.4f, s_wood.Dark);
        // The small coins sit on the two ends of the handle and hide where it starts.
        canvas.Part(-19, 2, 8, Coins.Coin);
        canvas.Part(19, 2, 8, Coins.Coin);
        Stack(canvas, -40, 41, 4, 12);
        canvas.Part(39, 32, 25, Balls.Ball);
        Sparkle(canvas, 2, -44, 6);
    }

    static void SeaChest(SKCanvas canvas)
    {
        // Chest runs this callback before it draws its front, so the goods stick out of it; what
        // follows the call stands on the ground before the chest.
        Chest(canvas, Palette.Grape, () =>
        {
            canvas.Part(30, -20, 46, c => Emoji.Draw(c, "rocket"), -12);
            canvas.Part(-32, -20, 44, BoosterIcons.Wand, -66);
            Mound(canvas, 0, 2, 6, 18);
            canvas.Part(0, -31, 30, c => Emoji.Draw(c, "crown"), 6);
            canvas.Part(-19, -3, 19, c => Emoji.Draw(c, "gem-stone"), -16);
        });
        canvas.Part(-40, 34, 24, c => Emoji.Draw(c, "spiral-shell"));
        Stack(canvas, 42, 41, 5, 12);
        canvas.Part(27, 37, 19, Coins.Coin, 10);
        Sparkle(canvas, 20, -43, 6);
    }

    static void Surprise(SKCanvas canvas)
    {
        Ground(canvas, 90);
        canvas.Part(28, -22, 42, c => Emoji.Draw(c, "rocket"), -8);
        canvas.Part(-31, -16, 26, Coins.Coin, -18);
        canvas.Part(0, 7, 76, c => Emoji.Draw(c, "wrapped-gift"), -4);
        canvas.Part(-34, 31, 26, Balls.Ball);
        canvas.Part(35, 32, 23, Coins.Coin, 12);
        Sparkle(canvas, -14, -38, 7);
    }

    static void EmptyPail(SKCanvas canvas)
    {
        Outlined(canvas, "M-53 40 Q-30 24 0 27 T53 40 Q0 52 -53 40Z", new Tone("sand", 0xFFF3C9, 0xFBDF9B, 0xEFC573, 0xC9984A));
        canvas.At(-12, -6, () =>
        {
            // The dark mouth precedes the front, whose body starts at -6, so its far edge remains
            // visible. Both are in one At, so they tip together.
            canvas.DrawOval(0, -8, 32, 10, Brush.Fill(Palette.Blue.Dark));
            canvas.DrawOval(0, -8, 29, 7.5f, Brush.Fall(-16, 0, Palette.Blue.Deep, Palette.PillOutline));
            PailFront(canvas);
        }, turn: -14);
        canvas.Part(30, 22, 42, c => Emoji.Draw(c, "crab"), 8);
        canvas.At(33, -16, () => canvas.Title("?", 0, 0, 36, Palette.Coral.Dark), turn: 14);
    }

    static void PailFront(SKCanvas canvas)
    {
        Outlined(canvas, PailBody, Palette.Blue);
        Stroke(canvas, "M-22 5 L-18 30", Palette.White.WithAlpha(160), 2.6f);
        Stroke(canvas, "M-30 -6 Q0 2 30 -6", Palette.Blue.Light, 6, Palette.Blue.Dark);
        using var star = Shapes.Star(0, 18, 11, 5.5f);
        Outlined(canvas, star, Brush.Fill(Palette.White).Rounded(2), Palette.Blue.Deep, 4.5f);
        // The handle hangs in front and so comes last; the curve's lowest point is near y = 33.
        Stroke(canvas, "M-30 -1 C-30 44 30 44 30 -1", Palette.Coral.Base, 2.6f, Palette.Coral.Dark);
    }
}
