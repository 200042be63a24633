/*
 * Draws three small icons from toys and emoji placed around a centre at 0, 0; later parts cover
 * earlier ones.
 */
using Art.Atlas;
using Art.Icons;
using Art.Look;
using Art.Toys;
using SkiaSharp;

namespace Art.Features;

/// <summary>One small picture for each style of offer page.</summary>
sealed class LevelEndOffers : FeatureArt
{
    protected override IEnumerable<Picture> Sprites() =>
        [Icon.Make("toppling", Toppling), Icon.Make("one-more-go", OneMoreGo), Icon.Make("toy-box", ToyBox)];

    static void Toppling(SKCanvas canvas)
    {
        // The turns grow with height, 4, 20 and then 46 degrees, while x moves right, so the stack
        // looks caught in its fall.
        canvas.Part(8, 28, 40, c => Blocks.Colour(c, Palette.Blue), turn: 4);
        canvas.Part(18, -4, 38, c => Blocks.Colour(c, Palette.Sun), turn: 20);
        canvas.Part(33, -31, 34, Rounds.Can, turn: 46);
        canvas.Part(-25, 2, 50, Balls.Face, turn: 12);
    }

    static void OneMoreGo(SKCanvas canvas)
    {
        canvas.Part(-8, 8, 84, Cannon.FromTheSide);
        canvas.Part(36, -36, 26, Balls.Ball);
        canvas.Part(33, 33, 30, Coins.Coin);
    }

    static void ToyBox(SKCanvas canvas)
    {
        // The toys come before the box, whose front and rim then hide their lower parts.
        canvas.Part(20, -20, 58, c => Emoji.Draw(c, "rocket"), turn: -14);
        canvas.Part(-25, -22, 52, BoosterIcons.Wand, turn: -64);
        canvas.Part(-3, -2, 32, Balls.Ball);
        Slab.Draw(canvas, Shapes.Box(-37, 6, 74, 40), 8, Palette.Sun, 5, 2.4f, shadow: false);
        // The rim is 84 wide over a box of 74, so it juts out 5 on each side.
        Slab.Draw(canvas, Shapes.Box(-42, 2, 84, 12), 5, Palette.Coral, 3, 2.4f, shadow: false);
        using var star = Shapes.Star(0, 29, 10, 5);
        canvas.DrawPath(star, Brush.Fill(Palette.White).Rounded(2));
    }
}
