using Art.Look;
using SkiaSharp;
using static Art.Look.Palette;
using static Art.Look.Pen;
using static Art.Scenery.Backdrop;
using static Art.Scenery.CountryProps;
using static Art.Scenery.Outlines;

namespace Art.Scenery;

/// <summary>A camp in a clearing, by a lake under snowy peaks.</summary>
static class PineWood
{
    static readonly Tone s_granite = new("granite", 0xB6C4F2, 0x8496DC, 0x6474C0, 0x4A569E);

    public static void Paint(SKCanvas canvas)
    {
        canvas.Sky(720, 0x3B86DE, 0x6FC8EC, 0xC6F1EA, 0xFFF0CE);
        canvas.Glow(330, 400, 520, Rgb(0xFFF6C8, 230));
        canvas.Hazy(Rgb(0xCDEBF2, 130), () =>
        {
            foreach (int x in new[] { -1560, -640, 420, 1380 }) canvas.At(x, 800, () => Mountain(canvas), scale: .8f);
        });
        foreach (var (x, size) in new[] { (-1080, 1f), (900, .95f), (-120, 1.12f) })
            canvas.At(x, 810, () => Mountain(canvas), scale: size);
        canvas.DrawRect(Band(620, 810), Brush.Fall(620, 810, White.WithAlpha(0), Rgb(0xE2FAF2, 210)));
        Wood(canvas, Band(780, 800), 110, .2f, Rgb(0x9AD6D4, 185));
        Wood(canvas, Band(815, 830), 70, .24f, Rgb(0x6CC2B4, 100));
        canvas.Sea(Band(826, 1040), Rgb(0x2E9E9E), Rgb(0x62D6DA), Rgb(0x3BB8D8));

        using var bank = Landscape.Below(View, x => 1000 - MathF.Min(x * x / 7000, 130) + 10 * Landscape.Wave(x, 120, 1));
        canvas.DrawPath(bank, Brush.Line(Rgb(0xE9FBF2), 16));
        canvas.DrawPath(bank, Brush.Fall(860, 1920, Rgb(0x93D968), Rgb(0x4DB256), Rgb(0x24855A)));
        canvas.DrawOval(0, 1400, 760, 250, Brush.Soft(Rgb(0xEBD592, 215), 40));
        canvas.Scatter(Band(1060, 1920), 210, 4, (near, _) =>
            canvas.At(0, 0, () => Tuft(canvas, Needles.Deep.WithAlpha(85)), scale: .4f + near * .8f));
        canvas.Scatter(Band(1080, 1920), 110, 5, (near, random) =>
            canvas.At(0, 0, () => canvas.DrawOval(0, 0, 12, 5, Brush.Fill(Sun.Base.WithAlpha(170))), random.Next(-40, 40),
                .6f + near));
        Wood(canvas, new SKRect(View.Left, 900, -720, 1020), 16, .62f, Rgb(0x6CC2B4, 40));
        Wood(canvas, new SKRect(720, 900, View.Right, 1020), 16, .62f, Rgb(0x6CC2B4, 40));
        Camp(canvas);
    }

    static void Mountain(SKCanvas canvas) => canvas.Inked(
        Svg("M-560 0L-300-280L-230-240L-30-470Q0-500 30-470L200-270L270-310L580 0Z"), s_granite, () =>
        {
            canvas.DrawPath(Figure(-220, -330, -110, -310, -60, -350, -10, -280, 50, -340, 110, -300, 220, -350, 0, -560),
                Brush.Fill(White));
            canvas.DrawPath(Figure(0, -500, 30, -380, -10, -280, 70, -170, 30, 0, 600, 0, 600, -500),
                Brush.Fill(s_granite.Dark.WithAlpha(70)));
            canvas.DrawPath(Figure(-300, -280, -270, -150, -320, 0, -150, 0, -230, -240), Brush.Fill(s_granite.Dark.WithAlpha(45)));
        }, rim: 4);

    static void Wood(SKCanvas canvas, SKRect area, int count, float size, SKColor haze) => canvas.Hazy(haze, () =>
        canvas.Scatter(area, count, count + (int)area.Left, (_, random) =>
            canvas.At(0, 0, () => Pine(canvas), scale: size * (.75f + random.NextSingle() * .5f))));

    static void Camp(SKCanvas canvas)
    {
        foreach (var (x, y, size) in new[] { (-520, 1060, 1.05f), (-380, 1075, .66f), (540, 1070, 1.1f) })
            StandingPine(canvas, x, y, size);
        canvas.GroundShadow(-960, 1240, 480);
        canvas.At(-960, 1240, () => House(canvas, BeachProps.Wood, Coral, 1, () =>
        {
            for (int y = -180; y < 0; y += 18) canvas.DrawLine(-90, y, 90, y, Brush.Line(Bark.Deep.WithAlpha(170), 3));
        }), scale: 2);
        canvas.At(1030, 1290, () =>
        {
            canvas.GroundShadow(0, 0, 520);
            canvas.Inked(Figure(-70, -240, 130, -230, 250, -10, 70, 0), Sun with { Light = Sun.Base, Base = Sun.Deep });
            canvas.Inked(Svg("M-220 0Q-120-110-70-240Q-20-110 80 0Z"), Sun);
            canvas.Inked(Svg("M-130 0Q-86-70-70-170Q-54-70-10 0Z"), Bark with { Light = Bark.Deep, Base = Bark.Dark });
        });
        foreach (var (x, y, size) in new[] { (-1380, 1400, 1.7f), (-1660, 1620, 2.2f), (1420, 1380, 1.6f), (1670, 1640, 2.25f) })
            StandingPine(canvas, x, y, size);

        canvas.Glow(830, 1470, 240, Sun.Light.WithAlpha(150));
        canvas.Rod("M760 1540L900 1500M900 1540L760 1500", 26, Bark);
        canvas.Stamp("fire", 830, 1440, 150);
        canvas.Prop("wood", 1090, 1620, 170);
        canvas.Prop("deer", -790, 1400, 250); // further in, it would stand behind the menu's buttons
        canvas.At(-1080, 1600, () => Rock(canvas, Grey), scale: 1.2f);
        canvas.Stamp("chipmunk", -1090, 1432, 120);
        canvas.Prop("hedgehog", 300, 1410, 125);
        foreach (var (x, y, size) in new[] { (440, 1400, 84), (-860, 1620, 120), (-770, 1650, 76), (1290, 1680, 110),
            (450, 1600, 70) })
            canvas.Prop("mushroom", x, y, size);
    }

    static void StandingPine(SKCanvas canvas, float x, float y, float size) => canvas.At(x, y, () =>
    {
        canvas.GroundShadow(10, 0, 300);
        Pine(canvas);
    }, scale: size);
}
