/*
 * Paints a desert at dusk from far to near: sky and sun, mesas, three ridges of dunes with a
 * caravan behind the second, then the sand floor, the oasis and the foreground. Mesa and Cactus
 * draw around a local origin at their foot, so At can place and scale them. The clay tone is
 * shared by mesas, rocks and the ripples in the sand, which ties the distance to the foreground.
 */
using Art.Look;
using SkiaSharp;
using static Art.Look.Palette;
using static Art.Look.Pen;
using static Art.Scenery.Backdrop;
using static Art.Scenery.CountryProps;
using static Art.Scenery.Outlines;

namespace Art.Scenery;

/// <summary>A caravan on its way to an oasis, before the setting sun.</summary>
static class Dunes
{
    static readonly Tone s_clay = new("clay", 0xFFB98A, 0xE57C4E, 0xB24E42, 0x732A36);

    public static void Paint(SKCanvas canvas)
    {
        canvas.Sky(780, 0x6350CC, 0xB468D2, 0xFF8C9C, 0xFFB866, 0xFFE592);
        // The stars fade as near grows, from alpha 220 at 0 to 20 at 1.
        canvas.Scatter(Band(10, 260), 70, 3, (near, random) =>
            canvas.DrawCircle(0, 0, random.Next(2, 5), Brush.Fill(White.WithAlpha((byte)(220 - 200 * near)))));
        canvas.Glow(-110, 600, 760, Rgb(0xFFEFA0, 220));
        canvas.DrawCircle(-110, 600, 215, Brush.Fall(385, 815, Rgb(0xFFFBDC), Rgb(0xFFDF70)));
        foreach (var (x, y) in new[] { (-1300, 380), (-760, 470), (300, 440), (380, 480), (900, 340), (1420, 500) })
            canvas.DrawLine(x - 150, y, x + 150, y, Brush.Line(Rgb(0xFFE0CC, 130), 30));
        canvas.Hazy(Rgb(0xF59A9A, 130), () =>
        {
            foreach (var (x, size) in new[] { (-1480, 1f), (-800, .75f), (480, .7f), (1150, 1.1f) })
                canvas.At(x, 800, () => Mesa(canvas), scale: size);
        });

        Ridge(canvas, 815, 70, 760, 260, Rgb(0xF7A866), Rgb(0xD9756E));
        canvas.Hazy(Rgb(0x7A3460), () =>
        {
            foreach (var (x, y, size) in new[] { (-300, 722, 104), (-190, 700, 118), (-70, 706, 92) })
                canvas.Stamp("two-hump-camel", x, y, size);
        });
        // This mound comes after the camels, so it hides whatever of them reaches below its crest,
        // and they seem to walk along it.
        canvas.DrawPath(Svg("M-620 860Q-400 770-190 752Q0 740 300 860Z"), Brush.Fall(750, 860, Rgb(0xFBB46C), Rgb(0xE58A68)));
        Ridge(canvas, 930, 100, 1040, -420, Rgb(0xFFC474), Rgb(0xE3875E));
        Ridge(canvas, 1050, 90, 1400, 640, Rgb(0xFFD88C), Rgb(0xEFA062));
        // The wave moves the edge by at most 27, so it stays below 1050, the foot of the nearest
        // ridge, and covers that ridge's fill from there down.
        using var floor = Landscape.Below(View, x => 1080 + 24 * Landscape.Wave(x, 420, 3));
        canvas.DrawPath(floor, Brush.Fall(1050, 1920, Rgb(0xFFE0A0), Rgb(0xFAB96C), Rgb(0xE08A5A)));
        // The ripples are drawn around the scattered spot as origin, so At is needed only for the
        // scale, which grows with near from .6 to 1.6.
        canvas.Scatter(Band(1130, 1920), 80, 8, (near, _) => canvas.At(0, 0, () =>
            canvas.DrawPath(Svg("M-120 0q40-18 80 0t80 0t80 0"), Brush.Line(s_clay.Base.WithAlpha(55), 6)), scale: .6f + near));
        Oasis(canvas);
        Foreground(canvas);
    }

    /// <summary>
    /// The strata run the full width from -300 to 300, and Inked cuts them off at the outline.
    /// </summary>
    static void Mesa(SKCanvas canvas) => canvas.Inked(
        Figure(-300, 0, -190, -110, -170, -290, -20, -300, 0, -170, 50, -160, 60, -250, 130, -245, 150, -100, 290, 0), s_clay, () =>
            canvas.DrawPath(Svg("M-300-230H300M-300-170H300M-300-100H300"), Brush.Line(s_clay.Deep.WithAlpha(110), 14)));

    /// <summary>A row of dunes, each with a sharp crest between its lit and its shaded side.</summary>
    static void Ridge(SKCanvas canvas, int foot, int height, int length, int shift, SKColor lit, SKColor shade)
    {
        // Fills down to the bottom of the view in the colour that the lit slopes end in, so that
        // no farther layer shows below the dunes. Starting 1 above the foot hides the seam.
        canvas.DrawRect(Band(foot - 1, View.Bottom), Brush.Fill(Mix(lit, shade, .35f)));
        // Starts three lengths to the left of shift, so that the row begins well off to the side:
        // the far ridge has crests at -2020, -1260, -500 and so on.
        for (int x = shift - 3 * length; x < View.Right + length; x += length)
        {
            // Each half is 60% of the length, so neighbours overlap: a length of 760 gives 456 to
            // each side, or dunes 912 wide.
            int half = length * 6 / 10, top = foot - height;
            // The right-hand slope, shared by two paths. The first adds a mirrored left slope for
            // the whole dune; the second turns back to the crest along an inner curve, which
            // leaves only the shaded side.
            string lee = $"M{x} {top}C{x + half / 4} {top} {x + half / 2} {foot} {x + half} {foot}";
            canvas.DrawPath(Svg($"{lee}H{x - half}C{x - half / 2} {foot} {x - half / 4} {top} {x} {top}"),
                Brush.Fall(top, foot, lit, Mix(lit, shade, .35f)));
            // Reaches 70 below the foot, where its colour has faded to nothing, so the shadow ends
            // without an edge.
            canvas.DrawPath(Svg($"{lee}v70H{x - 70}C{x + 190} {foot} {x - 80} {top + height / 2} {x} {top}"),
                Brush.Fall(top, foot + 70, shade, shade.WithAlpha(0)));
        }
    }

    static void Oasis(SKCanvas canvas)
    {
        // Grass, then rim, then water: the water fills the same oval as the rim's line and covers
        // its inner half, which leaves 7 of the 14 showing.
        canvas.DrawOval(-1060, 1330, 430, 120, Brush.Soft(Rgb(0x9CCB5A), 14));
        canvas.DrawOval(-1060, 1335, 350, 80, Brush.Line(Rgb(0xFFF3D0), 14));
        canvas.DrawOval(-1060, 1335, 350, 80, Brush.Fall(1255, 1415, Rgb(0x1FA9C9), Rgb(0x7CE8E0)));
        canvas.DrawPath(Svg("M-1260 1330h110M-1080 1366h150M-960 1310h100"), Brush.Line(White.WithAlpha(170), 6));
        canvas.At(-800, 1240, () => BeachProps.Palm(canvas, -90), scale: .8f);
        canvas.At(-1500, 1340, () => BeachProps.Palm(canvas, 150), scale: 1.25f);
        foreach (var (x, y) in new[] { (-1400, 1400), (-720, 1350), (-1230, 1262) })
            canvas.At(x, y, () => Bush(canvas, Green), scale: .65f);
        canvas.Stamp("flamingo", -1090, 1262, 190);
    }

    static void Cactus(SKCanvas canvas)
    {
        // The shadow belongs to the cactus and so scales with it. The arms come before the trunk,
        // which covers their joints, and the blossom sits at -416, just under the trunk's top at
        // -422.
        canvas.GroundShadow(20, 0, 240);
        canvas.Rod("M0-150H-60Q-100-150-100-190V-270M0-210H60Q100-210 100-250V-320", 48, Needles);
        canvas.Inked(Svg("M-42 0V-380A42 42 0 0 1 42-380V0Z"), Needles,
            () => canvas.DrawPath(Svg("M-15-16V-390M15-16V-390"), Brush.Line(Needles.Deep.WithAlpha(150), 5)));
        canvas.At(10, -380, () => canvas.Stamp("cherry-blossom", 0, -36, 66));
    }

    static void Foreground(SKCanvas canvas)
    {
        canvas.At(-400, 1090, () => Cactus(canvas), scale: .5f);
        canvas.At(1030, 1260, () => Tent(canvas, Mint));
        canvas.Prop("amphora", 720, 1330, 150);
        canvas.Prop("camel", 1130, 1620, 320);
        canvas.At(1540, 1540, () => Cactus(canvas), scale: 1.7f);
        canvas.At(1640, 1620, () => Rock(canvas, s_clay), scale: 1.2f);
        canvas.At(-1450, 1680, () => Rock(canvas, s_clay), scale: 1.4f);
        canvas.At(-1290, 1700, () => Rock(canvas, s_clay), scale: .7f);
        canvas.Prop("lizard", -820, 1620, 140);
        canvas.At(300, 1410, () => Rock(canvas, s_clay), scale: .6f);
        canvas.At(390, 1420, () => Cactus(canvas), scale: .36f);
    }
}
