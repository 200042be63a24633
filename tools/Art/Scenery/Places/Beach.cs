/*
 * Paints the beach in one pass from far to near: sky, sun, clouds, hills, sea, islet, then the
 * sand and what stands on it. The order of the statements is the only depth there is, so a new
 * object goes in after whatever it should cover.
 */
using Art.Look;
using SkiaSharp;
using static Art.Look.Palette;
using static Art.Scenery.Backdrop;

namespace Art.Scenery;

/// <summary>The menu's first backdrop: sand, palms and a lighthouse at noon.</summary>
static class Beach
{
    public static void Paint(SKCanvas canvas)
    {
        canvas.DrawRect(Band(0, 700), Brush.Slope(default, new(0, 700),
            [Rgb(0x1888E2), Rgb(0x3DB4F5), Rgb(0x84DAFB), Rgb(0xCEF0FD), Rgb(0xFFF0C9)], [0, .26f, .56f, .82f, 1]));
        canvas.Glow(250, 290, 440, Rgb(0xFFF3B0, 215));
        canvas.Glow(250, 290, 150, White.WithAlpha(250));
        canvas.DrawCircle(250, 290, 44, Brush.Soft(Rgb(0xFFFDE8), 5));
        // In C# the remainder keeps the sign of x, so clouds left of zero are lifted: -1500 gives
        // -2 and y 578, while 520 gives 2 and y 602.
        foreach (int x in new[] { -1500, -880, -470, 520, 980, 1560 }) canvas.Cloud(x, 590 + x % 7 * 6, 150, 170);
        canvas.Hills(Band(620, 696), 150, 2.2f, Rgb(0x8FD8E8), Rgb(0x6FC4DE));
        // Overlaps both neighbours, starting 6 above the hills' foot and running 60 past the top
        // of the sand, so that the wavy shoreline has water behind it.
        canvas.Sea(Band(690, 1000), Rgb(0x6FE0EE), Rgb(0x2CB4E6), Rgb(0x3BC8DE));
        canvas.Stamp("desert-island", -262, 652, 168);
        Headland(canvas, 900);
        canvas.Stamp("ring-buoy", -760, 820, 84, 20);
        canvas.Sand(Band(940, 1920));

        canvas.At(-1180, 1130, () => BeachProps.Cabin(canvas, Coral));
        canvas.At(-900, 1110, () => BeachProps.Cabin(canvas, Blue), scale: .92f);
        canvas.At(-1520, 1420, () => BeachProps.Palm(canvas, 170), scale: 1.35f);
        canvas.At(-900, 1590, () => BeachProps.Sandcastle(canvas));
        canvas.Prop("bucket", -1190, 1620, 130, -6);
        canvas.At(1060, 1240, () => BeachProps.Surfboard(canvas, Grape), turn: -8);
        canvas.At(1190, 1260, () => BeachProps.Surfboard(canvas, Sun), turn: 7);
        canvas.At(1560, 1480, () => BeachProps.Palm(canvas, -150), scale: 1.4f);
        canvas.Prop("volleyball", 800, 1400, 120);
        canvas.Prop("turtle", 1080, 1620, 190);
        canvas.Prop("coconut", 1400, 1590, 96);
        canvas.Prop("spiral-shell", 440, 1560, 76, -12);
        canvas.Prop("spiral-shell", -700, 1240, 64, 30);
        canvas.At(352, 1636, () => BeachProps.Starfish(canvas, Coral), turn: 16, scale: .8f);
        canvas.At(700, 1090, () => BeachProps.Starfish(canvas, Pink), turn: -20, scale: .7f);
    }

    /// <summary>
    /// The sand oval reaches down to 788 but is clipped at 744, which gives the islet a flat
    /// waterline on its foam. The grass is the upper half of an oval, from 671 to 726, and the
    /// lighthouse stands within it.
    /// </summary>
    static void Headland(SKCanvas canvas, float x)
    {
        canvas.DrawOval(x, 742, 240, 15, Brush.Fill(White.WithAlpha(200)));
        canvas.Save();
        canvas.ClipRect(Band(0, 744));
        canvas.DrawOval(x, 748, 220, 40, Brush.Fall(708, 744, Rgb(0xFFF0C4), Rgb(0xEBC784)));
        canvas.Restore();
        canvas.DrawArc(Shapes.Around(x - 10, 726, 300, 110), 180, 180, true, Brush.Fall(670, 726, Green.Light, Green.Base));
        canvas.At(x, 690, () => BeachProps.Lighthouse(canvas), scale: .9f);
    }
}
