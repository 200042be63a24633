/*
 * Draws a palm grove that bears coins, both as a wide backdrop and as separate sprites. Two
 * building blocks carry it: CoinPalm hangs coins in the crown of a plain palm, and Shell draws an
 * open coconut with or without a heap of coins. Plantation and Grove place these at several sizes,
 * and what is drawn later covers what came before. Trunk stands apart, as a strip of stacked
 * wooden pieces.
 */
using Art.Atlas;
using Art.Icons;
using Art.Look;
using Art.Scenery;
using SkiaSharp;
using static Art.Features.Shop;
using static Art.Look.Palette;
using static Art.Look.Pen;

namespace Art.Features;

/// <summary>Coconut Savings: palms that bear coins, and coconut shells to catch them.</summary>
sealed class ProgressOffer : FeatureArt
{
    static readonly Tone s_husk = new("husk", 0xC98A4E, 0x9A5A28, 0x6F3A16, 0x40200C);

    protected override IEnumerable<Picture> Backdrops() =>
        [Seascape.Noon.Paint("plantation", new(0, 330), 1240, Clouds, Plantation)];

    /// <summary>
    /// The name is that of the icon made in Sprites; rename the two together.
    /// </summary>
    protected override string[] MenuSprites => ["coconut"];

    /// <summary>
    /// The sprite "shell" is empty, with no coins. At scale 1.7 its rim of 98 becomes about 167
    /// wide, which fits the 190 of the picture.
    /// </summary>
    protected override IEnumerable<Picture> Sprites() =>
    [
        new("grove", 1080, 560, (canvas, _) => Grove(canvas)),
        new("shell", 190, 140, (canvas, body) => canvas.At(body.MidX, 66, () => Shell(canvas, coins: 0), scale: 1.7f)),
        new("trunk", 64, 190, (canvas, _) => Trunk(canvas)),
        Icon.Make("coconut", canvas => canvas.At(0, 4, () => Shell(canvas, coins: 4))),
    ];

    static void Clouds(SKCanvas canvas)
    {
        foreach (var (x, y) in new[] { (-1300, 300), (-430, 170), (450, 250), (1150, 420) }) Landscape.Cloud(canvas, x, y, 300);
    }

    static void Plantation(SKCanvas canvas)
    {
        // On both sides the smaller, higher palm comes before the larger one, which may then
        // overlap it as the nearer.
        foreach (var (x, y, lean, scale) in new[]
        {
            (-860, 1480, -70, .9f), (-1400, 1760, 130, 1.3f), (900, 1500, 80, 1), (1460, 1800, -120, 1.3f)
        })
        {
            canvas.At(x, y, () => CoinPalm(canvas, lean), scale: scale);
            // The shell grows with its palm, 1.71 for a palm of .9, but its distance of 150 does
            // not.
            canvas.At(x + 150, y, () => Shell(canvas, coins: 4), scale: 1.9f * scale);
        }
    }

    static void Grove(SKCanvas canvas)
    {
        canvas.Glow(540, 280, 280, Sun.Light.WithAlpha(170));
        canvas.At(250, 548, () => CoinPalm(canvas, -60), scale: .46f);
        canvas.At(830, 548, () => CoinPalm(canvas, 60), scale: .46f);
        // Drawn after the two outer palms, so that it stands in front of them.
        canvas.At(516, 552, () => CoinPalm(canvas, 36), scale: .6f);
        canvas.At(540, 506, () => Mound(canvas, 0, 0, 7, 20), scale: 2.7f);
        canvas.At(150, 476, () => Shell(canvas, coins: 4), -8, 1.9f);
        canvas.At(930, 476, () => Shell(canvas, coins: 4), 8, 1.9f);
        canvas.Part(730, 420, 130, c => Emoji.Draw(c, "parrot"));
        canvas.Part(350, 456, 84, c => Emoji.Draw(c, "hibiscus"));
        foreach (var (x, y) in new[] { (380, 300), (690, 270), (90, 360), (990, 350) }) Sparkle(canvas, x, y, 20);
    }

    /// <summary>
    /// The origin is the foot of the palm, and a positive lean moves the crown to the right.
    /// </summary>
    static void CoinPalm(SKCanvas canvas, float lean)
    {
        BeachProps.Palm(canvas, lean);
        // Coins are placed from the crown, 630 above the foot and shifted by the lean: with a lean
        // of -60 the leftmost is at (-250, -564). The largest comes last and lies in front.
        foreach (var (x, y, size) in new[] { (-190, 66, 80), (190, 70, 80), (-58, 30, 112), (58, 28, 112), (0, 84, 124) })
            canvas.Part(lean + x, y - 630, size, Coins.Coin, x / 5f);
    }

    /// <summary>Half a coconut, 96 across.</summary>
    static void Shell(SKCanvas canvas, int coins)
    {
        Outlined(canvas, "M-47 -2 C-47 54 47 54 47 -2Z", s_husk);
        Stroke(canvas, "M-34 16 l5 10 M-17 22 l3 10 M2 23 v11 M20 21 l-3 10 M35 15 l-5 10", s_husk.Light, 2);
        // Three ovals inside one another make the rim, the white flesh and the hollow; the first
        // also covers the husk's straight upper edge.
        canvas.DrawOval(0, -2, 49, 16, Brush.Fill(s_husk.Dark));
        canvas.DrawOval(0, -2, 46, 13.5f, Brush.Fill(White));
        canvas.DrawOval(0, -2, 39, 9, Brush.Fall(-11, 7, SheetLine, Sheet));
        if (coins > 0) Mound(canvas, 0, -6, coins, 25);
    }

    /// <summary>The rows' pieces join up to one trunk.</summary>
    static void Trunk(SKCanvas canvas)
    {
        // Runs from the bottom piece, at 139.5, up to the one at 3, so that the rounded lower end
        // of a piece lies over the top of the next one down.
        for (int i = 3; i >= 0; i--)
            canvas.At(32, 3 + i * 45.5f, () => Outlined(canvas, "M-28 3 Q0 -4 28 3 L21 46 Q0 50 -21 46Z", Seaside.Wood));
    }
}
