/*
 * Draws two pictures, a beach stall with the mascot behind its counter and a gold price tag.
 * PlayingShop paints the scene from the sky forwards and calls Awning for the striped roof, whose
 * size follows from the box it is given; PriceTag stands alone.
 */
using Art.Atlas;
using Art.Icons;
using Art.Look;
using Art.Scenery;
using SkiaSharp;
using static Art.Look.Palette;

namespace Art.Features;

/// <summary>The stand-in store: the mascot plays shop, and the crab pays with shells.</summary>
sealed class Store : FeatureArt
{
    protected override IEnumerable<Picture> Sprites() =>
    [
        new("playing-shop", 804, 400, (canvas, body) => Seaside.Framed(canvas, body, () => PlayingShop(canvas, body))),
        new("price-tag", 270, 116, PriceTag),
    ];

    static void PlayingShop(SKCanvas canvas, SKRect body)
    {
        Seaside.Sky(canvas, body, 210, Seaside.Noon);
        Seaside.Cloud(canvas, 660, 70, .8f);
        Seaside.Sea(canvas, body, 210);
        Seaside.Sand(canvas, body, 290);
        canvas.At(30, 350, () => BeachProps.Palm(canvas, 90), scale: .36f);
        // The posts run from y 70 to 290. The awning, which reaches down to 96, and the counter
        // from 266 cover their ends, so both must come later.
        foreach (int x in new[] { 196, 524 }) Seaside.Post(canvas, Shapes.Box(x, 70, 20, 220));
        Awning(canvas, Shapes.Box(174, 34, 392, 62));
        // The mascot spans y 114 to 294 and is painted before the counter, which hides its lower
        // part and puts it behind the stall.
        canvas.Part(370, 204, 180, Balls.Face, turn: 6);
        Seaside.Shadow(canvas, 370, 374, 440);
        Slab.Draw(canvas, Shapes.Box(196, 280, 348, 92), 14, Mint, 8, 4, shadow: false);
        Slab.Draw(canvas, Shapes.Box(176, 266, 388, 26), 10, Seaside.Wood, 7, 3);
        foreach (int x in new[] { 280, 370, 460 }) canvas.At(x, 330, () => BeachProps.Starfish(canvas, Sun), scale: .48f);
        // Gift and coins end at y 272, a little below the counter's upper edge at 266, so they
        // seem to stand on it.
        canvas.Part(250, 230, 84, gift => Emoji.Draw(gift, "wrapped-gift"));
        canvas.Part(486, 234, 76, Coins.Pile);
        Seaside.Shadow(canvas, 672, 372, 140);
        canvas.Part(672, 320, 130, crab => Emoji.Draw(crab, "crab"));
        canvas.Part(626, 244, 70, shell => Emoji.Draw(shell, "spiral-shell"), turn: -20);
        canvas.Part(756, 366, 44, shell => Emoji.Draw(shell, "spiral-shell"), turn: 30);
    }

    static void Awning(SKCanvas canvas, SKRect cloth)
    {
        const int Stripes = 7;
        // A cloth of 392 gives stripes of 56. With an odd number of them, both outer stripes are
        // coral.
        float width = cloth.Width / Stripes;
        for (int i = 0; i < Stripes; i++)
        {
            var stripe = Shapes.Box(cloth.Left + i * width, cloth.Top, width, cloth.Height);
            canvas.Round(stripe.Grow(3), 25, Brush.Fill(Coral.Dark));
            canvas.Round(stripe, 22, Brush.Fall(stripe, i % 2 == 0 ? [Coral.Light, Coral.Base] : [White, SheetDeep]));
        }
        // The beam goes last to cover the top 18 of the cloth and most of its round upper corners.
        Slab.Draw(canvas, Shapes.Box(cloth.Left - 8, cloth.Top - 6, cloth.Width + 16, 24), 10, Seaside.Wood, 6, 3);
    }

    static void PriceTag(SKCanvas canvas, SKRect body)
    {
        using var tag = Shapes.Polygon(new(8, body.MidY), new(48, 8), new(262, 8), new(262, 108), new(48, 108));
        // One path serves three times: as a shadow 5 lower, as the dark edge and as the gold face.
        // The edge has the larger Rounded value, 24 against 15, and so shows around the face.
        canvas.At(0, 5, () => canvas.DrawPath(tag, Brush.Soft(Ink.WithAlpha(90), 6).Rounded(24)));
        canvas.DrawPath(tag, Brush.Fill(Sun.Dark).Rounded(24));
        canvas.DrawPath(tag, Brush.Fall(body, Sun.Light, Sun.Base).Rounded(15));
        // The hole is painted in a light colour, not cut out, so what lies behind the tag does not
        // show through.
        canvas.DrawCircle(36, body.MidY, 12, Brush.Fill(Sun.Dark));
        canvas.DrawCircle(36, body.MidY, 8, Brush.Fill(Sheet));
    }
}
