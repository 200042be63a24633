/*
 * Paints the scene of the popup and six icons, "plus-5" to "plus-30", one for each tier from 0 to
 * 5. Both are built from back to front: in the scene, the ground comes before what stands on it,
 * and in an icon the balls come before the pail that hides their lower halves. The amount is
 * worked out from the tier twice, for the icon's name and for its label, so both must change
 * together.
 */
using Art.Atlas;
using Art.Icons;
using Art.Look;
using Art.Toys;
using SkiaSharp;
using static Art.Look.Pen;

namespace Art.Features;

/// <summary>The out-of-balls popup: an empty cannon before the last toys, and a pail of balls for each amount on offer.</summary>
sealed class AddMoves : FeatureArt
{
    protected override IEnumerable<Picture> Sprites()
    {
        yield return new("scene", 804, 420, Scene);
        for (int tier = 0; tier < 6; tier++)
        {
            // Each callback needs its own copy, since the loop variable has moved on by the time
            // it draws.
            int shown = tier;
            yield return Icon.Make($"plus-{5 * (tier + 1)}", canvas => Pail(canvas, shown), 2);
        }
    }

    static void Scene(SKCanvas canvas, SKRect body) => Seaside.Framed(canvas, body, () =>
    {
        Seaside.Sky(canvas, body, 220, Seaside.Noon);
        Seaside.Cloud(canvas, 120, 80, .9f);
        Seaside.Cloud(canvas, 700, 62, .7f);
        Seaside.Sea(canvas, body, 220);
        Seaside.Sand(canvas, body, 292);
        Seaside.Shadow(canvas, 118, 372, 180);
        canvas.Part(122, 294, 190, Cannon.FromTheSide);
        foreach (var (x, y, radius) in new[] { (196f, 212f, 11f), (212f, 190f, 15f), (200f, 160f, 9f) })
            canvas.DrawCircle(x, y, radius, Brush.Fill(Palette.White.WithAlpha(210)));
        // The table goes before the three toys, which would otherwise disappear behind it.
        Seaside.Table(canvas, 682, 286, 176, 84);
        canvas.Part(648, 252, 74, c => Blocks.Colour(c, Palette.Mint));
        canvas.Part(728, 249, 76, Rounds.Can, turn: 9);
        canvas.Part(652, 186, 70, Rounds.Jar, turn: -6);
        canvas.Part(590, 392, 40, c => Emoji.Draw(c, "spiral-shell"), turn: 20);
    });

    /// <summary>The higher the tier, the higher the heap.</summary>
    static void Pail(SKCanvas canvas, int tier)
    {
        // Three tones for six tiers, so tiers 0 and 3 share one, and the label tells them apart.
        var tone = new[] { Palette.Sun, Palette.Mint, Palette.Grape }[tier % 3];
        canvas.DrawOval(0, -5, 38, 8, Brush.Fill(tone.Dark));
        (float X, float Y)[] heap = tier == 0
            ? [(0, -30), (-19, -11), (19, -11)]
            : [(0, -36), (-14, -24), (14, -24), (-25, -9), (25, -9), (0, -8)];
        // Tier 0 shows three balls of 38, every other tier the same six of 29. The x also serves
        // as the angle, so balls on the left and right lean opposite ways.
        foreach (var (x, y) in heap) canvas.Part(x, y, tier == 0 ? 38 : 29, Balls.Ball, turn: x);
        using var pail = Svg("M-37 0 L-30 41 Q0 52 30 41 L37 0 Z");
        // Drawn before the fill, which leaves only the outer half of the line as an outline.
        canvas.DrawPath(pail, Brush.Line(tone.Dark, 4));
        canvas.DrawPath(pail, Solids.Shade(-37, 37, tone));
        using var rim = Svg("M-38 -3 Q0 8 38 -3");
        canvas.DrawPath(rim, Brush.Line(tone.Dark, 11));
        canvas.DrawPath(rim, Brush.Line(tone.Light, 7));
        canvas.At(0, -1.2f, () => canvas.DrawPath(rim, Brush.Line(Palette.White.WithAlpha(150), 1.6f)));
        // Smaller from tier 1 on, where the label grows from two characters to three.
        canvas.Title($"+{5 * (tier + 1)}", -1, 26, tier == 0 ? 38 : 32, tone.Dark);
    }
}
