/*
 * Paints one 804 by 440 scene back to front, sky and sea first and Ring last, so that the swim
 * ring lies over the ripples around it.
 */
using Art.Atlas;
using Art.Icons;
using Art.Look;
using SkiaSharp;

namespace Art.Features;

/// <summary>The add-lives popup: a swim ring on the morning sea, in which the heart floats.</summary>
sealed class Lives : FeatureArt
{
    protected override IEnumerable<Picture> Sprites() => [new("sea", 804, 440, Sea)];

    static void Sea(SKCanvas canvas, SKRect body) => Seaside.Framed(canvas, body, () =>
    {
        Seaside.Sky(canvas, body, 250, Seaside.Dawn);
        Seaside.Cloud(canvas, 130, 84, .9f);
        Seaside.Cloud(canvas, 690, 70, .7f);
        Seaside.Sea(canvas, body, 250);
        canvas.Part(112, 214, 130, c => Emoji.Draw(c, "desert-island"));
        canvas.Part(696, 226, 104, c => Emoji.Draw(c, "sailboat"), turn: 4);
        canvas.Part(704, 372, 60, c => Emoji.Draw(c, "tropical-fish"), turn: 22);
        foreach (var (x, y, size, turn) in new[] { (214f, 150f, 40f, -16f), (596f, 128f, 46f, 14f), (110f, 366f, 38f, -10f) })
            canvas.Part(x, y, size, Hearts.Heart, turn);
        // Two ripples: the second oval is wider and fainter, with radii 240 and 68 at alpha 80
        // after 206 and 56 at alpha 170.
        for (int i = 0; i < 2; i++)
            canvas.DrawOval(402, 360, 206 + i * 34, 56 + i * 12, Brush.Line(Palette.White.WithAlpha((byte)(170 - i * 90)), 6));
        Ring(canvas, Shapes.Around(402, 338, 300, 70));
    });

    static void Ring(SKCanvas canvas, SKRect oval)
    {
        canvas.DrawOval(oval, Brush.Line(Palette.Sun.Dark, 60));
        canvas.DrawOval(oval, Brush.Fall(oval.Grow(26), Palette.Sun.Light, Palette.Sun.Base, Palette.Sun.Deep).AsLine(52));
        var stripe = Brush.Fall(oval.Grow(26), Palette.White, Palette.White, Palette.Grey.Light).AsLine(52);
        // Butt ends stop the stripes at their exact angles; round ones would add 26, half the
        // stroke, at both ends.
        stripe.StrokeCap = SKStrokeCap.Butt;
        // The extra 20 from the third stripe on mirrors the four left to right: they are centred
        // on 50, 130, 230 and 310 degrees.
        for (int i = 0; i < 4; i++) canvas.DrawArc(oval, 42 + i * 80 + (i > 1 ? 20 : 0), 16, false, stripe);
        canvas.DrawArc(oval.Lower(-13), 80, 20, false, Brush.Line(Palette.White.WithAlpha(170), 7));
    }
}
