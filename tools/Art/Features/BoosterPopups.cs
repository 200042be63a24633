using Art.Atlas;
using Art.Icons;
using Art.Look;
using SkiaSharp;

namespace Art.Features;

/// <summary>The booster popups: a beach stall under a striped awning, with the booster on its counter.</summary>
sealed class BoosterPopups : FeatureArt
{
    protected override IEnumerable<Picture> Sprites() => [new("stall", 804, 440, Stall)];

    static void Stall(SKCanvas canvas, SKRect body) => Seaside.Framed(canvas, body, () =>
    {
        Seaside.Sky(canvas, body, 270, Seaside.Noon);
        Seaside.Cloud(canvas, 170, 170, .7f);
        Seaside.Cloud(canvas, 650, 146, .55f);
        Seaside.Sea(canvas, body, 270);
        foreach (float x in new[] { 34f, 744f }) Seaside.Post(canvas, Shapes.Box(x, 0, 26, 400));
        canvas.DrawRect(Shapes.Box(0, 396, body.Width, 60), Brush.Fall(400, 440, Seaside.Wood.Deep, Seaside.Wood.Base));
        Slab.Draw(canvas, Shapes.Box(-20, 366, 844, 42), 8, Seaside.Wood, 14, 4);
        canvas.Part(116, 312, 130, c => Emoji.Draw(c, "pineapple"), turn: -14);
        canvas.Part(180, 358, 52, c => Emoji.Draw(c, "hibiscus"));
        canvas.Part(694, 342, 82, c => Emoji.Draw(c, "coconut"));
        Seaside.Shadow(canvas, 402, 380, 220);
        Awning(canvas, body);
    });

    static void Awning(SKCanvas canvas, SKRect body)
    {
        const int Stripes = 9;
        float width = body.Width / Stripes;
        canvas.DrawRect(Shapes.Box(0, 0, body.Width, 76), Brush.Soft(Palette.Ink.WithAlpha(70), 10));
        for (int i = 0; i < Stripes; i++)
        {
            var stripe = Shapes.Box(i * width, -60, width, 134);
            canvas.Round(stripe.Lower(4), 44, Brush.Fill(i % 2 == 0 ? Palette.Coral.Dark : Palette.Grey.Deep));
            canvas.Round(stripe, 44, i % 2 == 0
                ? Brush.Fall(0, 74, Palette.Coral.Light, Palette.Coral.Base)
                : Brush.Fall(0, 74, Palette.White, Palette.SheetLow));
        }
    }
}
