/*
 * Paints a spring landscape from far to near: sky, rainbow, clouds, hills, two planted fields,
 * windmill and barn, then the lawn with its lane, fences, flowers and animals. The fields and the
 * lawn take their skylines from Landscape.Wave, so anything that is to follow a skyline needs the
 * same length and phase. Windmill and Barn draw around a local origin on the ground, with negative
 * y upwards, and At puts them in place.
 */
using Art.Look;
using SkiaSharp;
using static Art.Look.Palette;
using static Art.Look.Pen;
using static Art.Scenery.Backdrop;
using static Art.Scenery.CountryProps;
using static Art.Scenery.Outlines;

namespace Art.Scenery;

/// <summary>Hills in spring, with a windmill under a rainbow.</summary>
static class Meadow
{
    public static void Paint(SKCanvas canvas)
    {
        canvas.Sky(760, 0x2B96EC, 0x5CC4F8, 0xAEE8FC, 0xF2FCE0);
        canvas.Glow(-820, 220, 520, Rgb(0xFFF6C0, 220));
        Rainbow(canvas);
        foreach (int x in new[] { -1480, -1010, -470, 760, 1180, 1600 }) canvas.Cloud(x, 610 + x % 7 * 9, 210, 235);
        canvas.Hills(Band(590, 800), 210, .4f, Rgb(0x9ADCD0), Rgb(0xB9EBC4));
        Field(canvas, 770, 46, 330, 4.2f, Rgb(0xB5E878), Rgb(0xF6E562));
        canvas.Hazy(Rgb(0xD5F3D8, 90), () =>
        {
            // The wave repeats the 46, 330 and 4.2 of the field above, so the trees follow its
            // skyline, 30 below it. Change them together. The remainder may be negative, which
            // varies the scale from .14 at -1340 to .2 at 470.
            foreach (int x in new[] { -1340, -1270, -760, -690, 330, 400, 470, 1380, 1450 })
                canvas.At(x, 800 + 46 * Landscape.Wave(x, 330, 4.2f), () => Tree(canvas, Green), scale: .17f + x % 3 * .015f);
        });
        Field(canvas, 880, 40, 300, 5.3f, Rgb(0x8FDB52), Rgb(0xC4F07A));
        canvas.At(-210, 905, () => Windmill(canvas), scale: .98f);
        canvas.At(900, 950, () => Barn(canvas));

        // The edge rises no higher than about 960, so it stays clear of the feet of the windmill
        // at 905 and the barn at 950.
        using var lawn = Landscape.Below(View, x => 985 + 22 * Landscape.Wave(x, 380, 2));
        canvas.DrawPath(lawn, Brush.Fall(960, 1920, Rgb(0xBDF06E), Rgb(0x7ED443), Rgb(0x47B23A)));
        using var lane = Svg(
            "M-236 990C-420 1090-560 1170-520 1330S-420 1700-640 1920H520C760 1600 620 1330 330 1190S-260 1090-180 992Z");
        canvas.DrawPath(lane, Brush.Soft(Rgb(0xE4F59A, 130), 26));
        canvas.At(-1700, 1070, () => Fence(canvas, 13, Plaster), scale: .9f);
        canvas.At(560, 1060, () => Fence(canvas, 15, Plaster), scale: .9f);
        Plants(canvas);
        Foreground(canvas);
    }

    static void Rainbow(SKCanvas canvas)
    {
        // Each ring is 27 wide and 27 smaller in radius than the last, so the bands touch without
        // gaps, from 640 down to 532. They are whole circles; the ground painted later hides their
        // lower part.
        foreach (var (i, tone) in new[] { Coral, Sun, Green, Blue, Grape }.Index())
        {
            var colour = Mix(tone.Light, tone.Base, .35f);
            canvas.DrawCircle(150, 900, 640 - i * 27, Brush.Fall(250, 800, colour.WithAlpha(215), colour.WithAlpha(70)).AsLine(27));
        }
    }

    /// <summary>A hill with rows of crops.</summary>
    static void Field(SKCanvas canvas, float top, float height, float length, float phase, SKColor grass, SKColor crop)
    {
        using var hill = Landscape.Below(View, x => top + height * Landscape.Wave(x, length, phase));
        canvas.DrawPath(hill, Brush.Fall(top - height, top + 170, Mix(grass, White, .15f), Mix(grass, Green.Deep, .35f)));
        canvas.Save();
        // The rows start 70 above top, higher than the skyline gets (about 52 for a height of 46),
        // and the clip trims them to it. Without it they would stick out into the sky.
        canvas.ClipPath(hill, antialias: true);
        for (int x = -2000; x < 2000; x += 60)
        {
            // Skips the rows where this slow sine is negative, so crops and bare grass alternate
            // in blocks about 817 wide, or some 13 rows each.
            if (MathF.Sin(x / 260f + phase * 2) < 0) continue;
            canvas.DrawPath(Svg($"M{x} {top - 70}q70 70 80 220"), Brush.Line(crop.WithAlpha(190), 28));
        }

        canvas.Restore();
    }

    static void Windmill(SKCanvas canvas)
    {
        canvas.GroundShadow(0, 0, 280);
        // The rail is longer than the tower is wide; as a pattern it is cut off at the walls.
        canvas.Inked(Svg("M-100 0L-58-300H58L100 0Q0 14-100 0Z"), Plaster, () => canvas.Rod("M-110-112H110", 12, BeachProps.Wood));
        canvas.Inked(Svg("M-26 6V-52A26 26 0 0 1 26-52V6Z"), Blue);
        Window(canvas, 0, -170, Plaster, Blue);
        canvas.Inked(Svg("M-76-292Q-70-384 0-400Q70-384 76-292Z"), Coral);
        for (int i = 0; i < 4; i++)
        {
            // The origin is the hub, so one drawing of a sail serves four times, turned by 38,
            // 128, 218 and 308 degrees. The cloth lies on one side of its rod, and the disc
            // painted after the loop covers the inner ends.
            canvas.At(0, -318, () =>
            {
                canvas.Inked(Figure(0, -56, 50, -62, 66, -236, 0, -236), Plaster, () => canvas.DrawPath(
                    Svg("M0-100H70M0-145H70M0-190H70M30-50V-240"), Brush.Line(Coral.Light, 4)), rim: 6);
                canvas.Rod("M0 0V-246", 9, Bark);
            }, turn: 38 + i * 90);
        }

        canvas.Puffs(Sun, (0, -318, 17));
    }

    static void Barn(SKCanvas canvas)
    {
        canvas.GroundShadow(30, 0, 480);
        // The silo comes first, because the barn overlaps its left edge by 10.
        canvas.Inked(Svg("M140 0V-250A50 50 0 0 1 240-250V0Z"), Grey,
            () => canvas.Rod("M130-240H250M130-160H250M130-80H250", 4, Grey));
        canvas.Inked(Figure(-150, 0, -150, -150, -100, -240, 0, -290, 100, -240, 150, -150, 150, 0), Coral);
        canvas.Rod("M-166-136L-106-244L0-298L106-244L166-136", 18, Plaster);
        // A single path draws the door's frame and both of its diagonals.
        canvas.Rod("M-64-4V-124H64V-4L-64-124M64-124L-64-4", 9, Plaster);
        Window(canvas, 0, -196, Plaster, Sun);
    }

    static void Plants(SKCanvas canvas)
    {
        // White is listed twice, so it is picked two times in five. The grass is scattered before
        // the flowers, which therefore stay on top.
        SKColor[] petals = [White, White, Sun.Light, Pink.Light, Grape.Light];
        canvas.Scatter(Band(1040, 1920), 260, 1, (near, _) =>
            canvas.At(0, 0, () => Tuft(canvas, Green.Deep.WithAlpha(95)), scale: .4f + near * .7f));
        canvas.Scatter(Band(1050, 1920), 230, 2, (near, random) =>
            canvas.At(0, 0, () => Flower(canvas, petals[random.Next(petals.Length)]), random.Next(-14, 14), .4f + near * .8f));
    }

    static void Foreground(SKCanvas canvas)
    {
        canvas.Prop("ewe", -760, 1230, 190);
        canvas.Prop("ewe", -950, 1180, 130);
        canvas.Prop("cow", 900, 1330, 290);
        canvas.At(-1380, 1440, () => Tree(canvas, Green, Coral), scale: 1.65f);
        // A paler copy of Pink with each shade moved one step lighter; Dark is kept for the
        // outline, and Pink itself does not change.
        canvas.At(1440, 1420, () => Tree(canvas, Pink with { Light = Rgb(0xFFE6F2), Base = Pink.Light, Deep = Pink.Base }),
            scale: 1.6f);
        canvas.At(-1600, 1560, () => Bush(canvas, Green), scale: 1.4f);
        canvas.At(1620, 1600, () => Bush(canvas, Green), scale: 1.3f);
        canvas.GroundShadow(-900, 1620, 520);
        canvas.Inked(Figure(-1090, 1480, -760, 1470, -680, 1610, -1130, 1630), Plaster with { Dark = Coral.Dark }, () =>
        {
            // Six translucent stripes each way, so crossings come out darker, as in woven cloth.
            // The slant goes from 40 to the left to 70 to the right, which spreads the stripes
            // towards the viewer, and Inked trims their ends.
            for (int i = 0; i < 6; i++)
                canvas.DrawPath(Svg($"M{-1075 + i * 62} 1460l{i * 22 - 40} 180M-1140 {1490 + i * 44}l480-16"),
                    Brush.Line(Coral.Base.WithAlpha(130), 26));
        }, rim: 6);
        canvas.Prop("basket", -960, 1570, 170);
        canvas.Prop("red-apple", -800, 1580, 66);
        canvas.Prop("rabbit", 330, 1420, 130);
        canvas.Prop("front-facing-baby-chick", 720, 1560, 84);
        canvas.Prop("rooster", 860, 1600, 170);
        foreach (var (x, y) in new[] { (1130, 1620), (1240, 1680), (-1290, 1660) }) canvas.Prop("sunflower", x, y, 190);
        canvas.Prop("tulip", 460, 1580, 96);
    }
}
