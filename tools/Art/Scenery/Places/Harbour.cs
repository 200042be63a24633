/*
 * Paints a harbour town from far to near: sky, hill, sea, houses on their quay, the reflections,
 * the boats, and last the pier with its props. Town follows the sea because its quay wall overlaps
 * the water, and Reflection follows Town to lay the colours just below that wall. The boats come
 * before the boardwalk, which covers whatever of them reaches past its edge.
 */
using Art.Look;
using SkiaSharp;
using static Art.Look.Palette;
using static Art.Look.Pen;
using static Art.Scenery.Backdrop;
using static Art.Scenery.CountryProps;
using static Art.Scenery.Outlines;
using static Art.Scenery.TownProps;

namespace Art.Scenery;

/// <summary>A fishing town of painted houses, seen from its pier in the afternoon.</summary>
static class Harbour
{
    /// <summary>
    /// Heights of the waterfront and of the pier's far edge. The breakwater, boats and props use
    /// plain numbers, so they must be moved by hand if either constant changes.
    /// </summary>
    const float Quay = 770, Pier = 1070;

    public static void Paint(SKCanvas canvas)
    {
        canvas.Sky(700, 0x2F8FE0, 0x6CC6F2, 0xC9ECF6, 0xFFE2B0);
        canvas.Glow(1050, 470, 560, Rgb(0xFFEFB0, 235));
        canvas.DrawCircle(1050, 470, 58, Brush.Soft(Rgb(0xFFFDE8), 5));
        foreach (int x in new[] { -1450, -820, 620, 1500 }) canvas.Cloud(x, 420 + x % 7 * 14, 200, 210);
        using var hill = Svg("M-1728 780V520Q-1300 380-900 500Q-560 560-300 420Q-40 320 260 470Q520 600 760 780Z");
        canvas.DrawPath(hill, Brush.Fall(380, 760, Rgb(0xA5DE8C), Rgb(0x56B583)));
        // Runs 10 past the pier's edge, so that no gap opens between the water and the boards.
        canvas.Sea(Band(Quay - 30, Pier + 10), Rgb(0x5FD6E0), Rgb(0x1FA3D6), Rgb(0x1777C2));
        Town(canvas);
        Reflection(canvas);

        canvas.Inked(Shapes.Box(1060, 770, 800, 44), 16, Grey);
        canvas.At(1200, 772, () => BeachProps.Lighthouse(canvas), scale: 1.3f);
        canvas.At(-1020, 965, () => Trawler(canvas, Mint), scale: .95f);
        canvas.At(-250, 930, () => Trawler(canvas, Coral), scale: .66f);
        canvas.At(830, 950, () => canvas.Mirrored(() => Trawler(canvas, Blue)), scale: .85f);
        canvas.Boardwalk(Pier);
        canvas.Railing(Pier + 16);
        Foreground(canvas);
    }

    static void Town(SKCanvas canvas)
    {
        canvas.Hazy(Rgb(0xD9EFE8, 85), () =>
        {
            canvas.At(-60, 560, () => ClockTower(canvas), scale: .8f);
            foreach (int x in new[] { -1560, -1400, -1230, -1060, -520, -370, -220, 90, 240 })
            {
                canvas.At(x + 74, 600, () => Tree(canvas, Green), scale: .19f);
                // The remainder is zero or negative for these values, so the back row stands at
                // 590, 580 or 570: -1400 gives -2 and 570.
                canvas.At(x, 590 + x % 3 * 10, () => House(canvas, Plaster, Coral, 2), scale: .55f);
            }
        });
        Tone[] walls = [Sun, Coral, Mint, Plaster, Blue, Pink, Sun, Grape];
        for (int i = 0; i < 16; i++)
        {
            var tone = walls[i % walls.Length];
            // Deep takes the old Base and the lighter shades move up with it, while Dark is copied
            // unchanged, so the walls turn pale but keep a strong outline.
            var pastel = tone with
            {
                Light = Mix(tone.Light, White, .35f),
                Base = Mix(tone.Light, tone.Base, .45f),
                Deep = tone.Base
            };
            // The 16 houses stand 146 apart, from -1690 to 500. Wall colours repeat after 8, which
            // is no multiple of 3, so the second round meets other roofs: house 1 has a Coral
            // roof, house 9 an Iron one.
            canvas.At(-1690 + i * 146, Quay - 22, () => House(canvas, pastel, i % 3 == 0 ? Iron : Coral, i % 3 == 1 ? 3 : 2),
                scale: .82f);
        }

        // Painted after the houses, whose feet lie 2 below its top, so it covers their lower edge.
        canvas.Inked(new SKRect(-1760, Quay - 24, 640, Quay + 22), 10, Grey, () =>
        {
            // Each step draws one stone joint in the upper course, the line between the courses,
            // and a joint half a stone further on in the lower course. Two courses of 23 fill the
            // wall's height of 46.
            for (int x = -1760; x < 640; x += 64)
                canvas.DrawPath(Svg($"M{x} {Quay - 24}v23h64m-32 0v23"), Brush.Line(Grey.Deep, 3));
        }, rim: 6);
    }

    static void ClockTower(SKCanvas canvas)
    {
        canvas.Inked(Shapes.Box(-50, -260, 100, 260), 4, Plaster);
        canvas.Inked(Figure(-64, -256, 0, -390, 64, -256), Mint);
        canvas.Puffs(Plaster, (0, -198, 32));
        canvas.DrawPath(Svg("M0-220V-198L16-188"), Brush.Line(Ink, 5));
    }

    /// <summary>The houses' colours, broken by the ripples.</summary>
    static void Reflection(SKCanvas canvas) =>
        canvas.Scatter(new SKRect(View.Left, Quay + 36, 580, Quay + 140), 170, 6, (near, random) =>
    {
        // Starting at 1 leaves out the first of the Bright tones. The alpha falls from 170 to 40
        // as near grows, so the colours fade away from the wall.
        var colour = Bright[random.Next(1, Bright.Length)].Light.WithAlpha((byte)(170 - 130 * near));
        canvas.DrawLine(-random.Next(14, 44), 0, 24, 0, Brush.Line(colour, 7));
    });

    static void Foreground(SKCanvas canvas)
    {
        foreach (int side in new[] { -1, 1 })
        {
            // Side mirrors the picture: -1 is left, 1 is right. The lamp comes second so that it
            // covers the inner end of its pennants.
            canvas.Garland(new(side * 1430, 560), new(side * 1800, 430), 50, 62, tone => Pennant(canvas, tone));
            canvas.At(side * 1430, 1330, () => Lamp(canvas), scale: 1.35f);
        }

        canvas.Stamp("ring-buoy", -600, 1040, 110);
        canvas.Stamp("ring-buoy", 1140, 1040, 110);
        // One wide shadow serves the whole stack; the third crate, at 1330, is painted last, on
        // top of the other two.
        canvas.GroundShadow(-1060, 1500, 480);
        foreach (var (x, y) in new[] { (-1160, 1490), (-980, 1500), (-1080, 1330) }) canvas.At(x, y, () => Crate(canvas));
        canvas.Stamp("cat", -1080, 1108, 150);
        canvas.At(-800, 1560, () => Barrel(canvas));
        canvas.Stamp("fish", -800, 1340, 100, -20);
        canvas.At(1010, 1400, () => Barrel(canvas));
        canvas.At(1170, 1450, () => Barrel(canvas), scale: 1.1f);
        canvas.Prop("anchor", 830, 1530, 230, -12);
        canvas.Prop("lobster", 1380, 1640, 150, 50);
        canvas.Prop("seal", -1480, 1660, 250);
        canvas.GroundShadow(330, 1400, 240);
        // A coil of four turns, each 15 higher than the last and painted over it. The two arcs
        // make an oval 160 wide and 52 high.
        for (int turn = 0; turn < 4; turn++)
            canvas.Rod($"M250 {1380 - turn * 15}a80 26 0 1 0 160 0a80 26 0 1 0-160 0", 13, Plaster);
    }
}
