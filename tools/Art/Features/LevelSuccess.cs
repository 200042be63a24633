/*
 * Supplies the star, the sky and the rays of a won level; only the star is built here from layered
 * shapes.
 */
using Art.Atlas;
using Art.Icons;
using Art.Look;
using SkiaSharp;

namespace Art.Features;

/// <summary>The stars of a won level's logo, and the night sky and light behind the mascot.</summary>
sealed class LevelSuccess : FeatureArt
{
    /// <summary>
    /// The sky's glow is centred at 128, 76 with radius 230. The farthest corner is about 221 away,
    /// so the gradient spans the whole picture.
    /// </summary>
    protected override IEnumerable<Picture> Sprites() =>
    [
        Icon.Make("star", Star, 2),
        new("backdrop", 256, 256, (canvas, body) => canvas.DrawRect(body, Brush.Radial(128, 76, 230,
            [Palette.Rgb(0x6FB4F5), Palette.Rgb(0x3566D6), Palette.Rgb(0x262F94), Palette.Rgb(0x1A1C63)], [0, .28f, .66f, 1]))),
        new("rays", 1024, 1024, (canvas, body) => Ui.Basics.Rays(canvas, body, 16)),
    ];

    static void Star(SKCanvas canvas)
    {
        using var star = Shapes.Star(0, 2, 43, 23);
        // Dark and deep gold are each laid 3.5 lower before the layer above them, which gives the
        // star a thick lower edge. The order must stay.
        canvas.At(0, 3.5f, () => canvas.DrawPath(star, Brush.Fill(Palette.Sun.Dark).Rounded(14)));
        canvas.DrawPath(star, Brush.Fill(Palette.Sun.Dark).Rounded(14));
        canvas.At(0, 3.5f, () => canvas.DrawPath(star, Brush.Fill(Palette.Sun.Deep).Rounded(9)));
        canvas.DrawPath(star, Brush.Fall(-44, 44, Palette.Rgb(0xFFF59A), Palette.Rgb(0xFFCE2E), Palette.Sun.Base).Rounded(9));
        using var core = Shapes.Star(0, 2, 29, 15.5f);
        canvas.DrawPath(core, Brush.Fall(-30, 30, Palette.White.WithAlpha(170), Palette.White.WithAlpha(20)).Rounded(6));
        canvas.DrawLine(-2, -35, -8, -23, Brush.Line(Palette.White.WithAlpha(235), 3.6f));
        canvas.DrawLine(-34, -10, -22, -12.5f, Brush.Line(Palette.White.WithAlpha(200), 3.2f));
    }
}
