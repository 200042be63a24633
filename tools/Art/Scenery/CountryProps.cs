/*
 * Draws trees, plants, rocks, fences, houses, a tent and a balloon, mostly from SVG path strings.
 * Each method paints at once onto the canvas it gets, from back to front, with the ground at y 0
 * and negative y going up; Window takes a centre instead, as House places it in a wall. The caller
 * positions and scales a thing through the canvas, and passes tones where its colour varies.
 */
using Art.Look;
using SkiaSharp;
using static Art.Look.Palette;
using static Art.Look.Pen;
using static Art.Scenery.Outlines;

namespace Art.Scenery;

/// <summary>What grows and stands inland. Each stands on the origin, in pixels of the design.</summary>
static class CountryProps
{
    public static readonly Tone Bark = new("bark", 0xC98B52, 0x9A5F32, 0x6E3E1E, 0x45240E);
    public static readonly Tone Needles = new("needles", 0x7FDD8A, 0x27A560, 0x147352, 0x0B4740);

    /// <summary>About 640 high.</summary>
    public static void Tree(SKCanvas canvas, Tone leaves, Tone? fruit = null)
    {
        canvas.GroundShadow(20, 4, 400);
        canvas.Inked(Svg("M-70 0Q-30-30-30-170L-90-290L-50-310L0-230L60-320L96-290L34-170Q34-30 76 0Z"), Bark);
        // The leaves come after the trunk, so that they reach over its branches.
        canvas.Puffs(leaves, (0, -520, 125), (-130, -450, 110), (135, -455, 108), (-170, -345, 86), (175, -345, 84),
            (0, -385, 122));
        if (fruit is not { } tone) return;
        foreach (var (x, y) in new[] { (-150, -470), (-30, -560), (70, -500), (170, -400), (-180, -340), (-40, -400), (60, -330) })
            canvas.Puffs(tone, (x, y, 17));
    }

    /// <summary>About 600 high.</summary>
    public static void Pine(SKCanvas canvas)
    {
        canvas.Inked(Shapes.Box(-24, -110, 48, 110), 12, Bark);
        for (int tier = 0; tier < 4; tier++)
        {
            // Each tier stands 122 higher and is .15 smaller than the one below, which it
            // overlaps. The fourth, at scale .55, puts the tip at -446 - 137, or about -583.
            canvas.At(0, -80 - tier * 122, () => canvas.Inked(
                Svg("M0-250Q60-100 180-16Q140 16 96-4Q50 30 0 4Q-50 30-96-4Q-140 16-180-16Q-60-100 0-250Z"), Needles,
                () => canvas.DrawPath(Figure(0, -250, 200, 0, 200, 40, 40, 40), Brush.Fill(Needles.Dark.WithAlpha(50)))),
                scale: 1 - tier * .15f);
        }
    }

    public static void Bush(SKCanvas canvas, Tone tone)
    {
        canvas.GroundShadow(0, 0, 260);
        canvas.Puffs(tone, (0, -74, 62), (-70, -42, 44), (72, -44, 46), (4, -38, 40));
    }

    public static void Tuft(SKCanvas canvas, SKColor colour) =>
        canvas.DrawPath(Svg("M-14 0Q-16-20-28-32Q-10-26-6-12Q-6-32 2-46Q10-28 7-12Q14-28 30-32Q16-18 14 0Z"), Brush.Fill(colour));

    public static void Flower(SKCanvas canvas, SKColor petals)
    {
        canvas.DrawLine(0, 0, 0, -26, Brush.Line(Green.Deep, 4));
        // The petals turn about the head of the stalk, at -32, and the middle is drawn over their
        // inner ends.
        for (int i = 0; i < 5; i++) canvas.At(0, -32, () => canvas.DrawOval(0, -10, 7, 9, Brush.Fill(petals)), turn: i * 72);
        canvas.DrawCircle(0, -32, 6, Brush.Fill(Sun.Base));
    }

    public static void Rock(SKCanvas canvas, Tone tone)
    {
        canvas.GroundShadow(6, 0, 220);
        canvas.Inked(Svg("M-90 0Q-96-50-56-84Q0-118 50-86Q96-56 92 0Z"), tone,
            () => canvas.DrawPath(Figure(30, -110, 10, -50, 36, 0, 100, 0, 100, -110), Brush.Fill(tone.Deep.WithAlpha(110))));
    }

    public static void Fence(SKCanvas canvas, int posts, Tone tone)
    {
        // Rails span the gaps between posts, so 4 posts give 3 * 90 = 270; the posts then cover
        // their ends.
        canvas.Rod($"M0-84H{(posts - 1) * 90}M0-40H{(posts - 1) * 90}", 15, tone);
        for (int i = 0; i < posts; i++)
            canvas.At(i * 90, 0, () => canvas.Inked(Figure(-14, 0, -14, -112, 0, -130, 14, -112, 14, 0), tone));
    }

    public static void Window(SKCanvas canvas, float x, float y, Tone frame, Tone glass)
    {
        canvas.Inked(Shapes.Around(x, y, 30, 40), 7, glass with { Dark = frame.Dark }, rim: 7);
        canvas.DrawPath(Svg($"M{x} {y - 20}v40m-15-20h30"), Brush.Line(White, 3));
    }

    /// <summary>About 200 wide, with its gable to the front.</summary>
    public static void House(SKCanvas canvas, Tone walls, Tone roof, int floors, Action? pattern = null)
    {
        // Each floor adds 72 to a base of 40: two floors put the eaves at -184 and the gable's tip
        // at -262.
        int eaves = -40 - floors * 72;
        canvas.Inked(Figure(-84, 0, -84, eaves, 0, eaves - 78, 84, eaves, 84, 0), walls, pattern);
        canvas.Rod($"M-98 {eaves + 10}L0 {eaves - 82}L98 {eaves + 10}", 20, roof);
        canvas.Puffs(Plaster, (0, eaves - 16, 11));
        for (int i = 0; i < floors * 2; i++)
        {
            // Two windows a floor, at -38 and 38. Number 0 is left out because the door stands
            // there. With two floors, 1 and 2 are Blue and 3 is Sun.
            if (i != 0) Window(canvas, i % 2 * 76 - 38, -56 - i / 2 * 72, walls, floors == 1 || i % 3 == 0 ? Sun : Blue);
        }

        canvas.Inked(Svg("M-58 0V-56A20 20 0 0 1-18-56V0Z"), roof, rim: 6);
    }

    /// <summary>A striped tent, 520 wide, with an open door and a flag.</summary>
    public static void Tent(SKCanvas canvas, Tone tone)
    {
        canvas.GroundShadow(0, 2, 620);
        canvas.Rod("M0-390V-480", 6, Sun);
        canvas.Inked(Svg("M4-484Q40-490 84-462Q40-456 4-436Z"), Sun, rim: 6);
        canvas.Inked(Figure(-240, 0, -220, -200, 220, -200, 240, 0), Plaster with { Dark = tone.Dark }, () =>
        {
            for (int x = -234; x < 240; x += 104) canvas.DrawRect(x, -200, 52, 200, Brush.Fall(-200, 0, tone.Deep, tone.Base));
        });
        canvas.Inked(Svg("M-84 0Q-20-60 0-180Q20-60 84 0Z"), Sun with { Dark = tone.Dark });
        // Ten scallops of 52 lead back over the 520 from the right edge of the roof to the left,
        // where the path closes.
        string scallops = string.Concat(Enumerable.Repeat("q-26 52-52 0", 10));
        canvas.Inked(Svg($"M-260-200Q-80-260 0-400Q80-260 260-200{scallops}Z"), Plaster with { Dark = tone.Dark }, () =>
        {
            for (int x = -260; x < 260; x += 104)
            {
                // Each stripe starts at the tip, has .4 of its spread at -280 and all of it at
                // -200, and goes on to -160, below the lowest point of the scallops at -174.
                canvas.DrawPath(Figure(0, -400, x * .4f, -280, x, -200, x, -160, x + 52, -160, x + 52, -200, (x + 52) * .4f, -280),
                    Brush.Fall(-400, -170, tone.Light, tone.Base));
            }
        });
    }

    /// <summary>A hot-air balloon, 200 wide, whose basket stands on the origin.</summary>
    public static void Balloon(SKCanvas canvas)
    {
        // The ropes come first, so that basket and envelope cover their ends.
        canvas.DrawPath(Svg("M-30-70L-18-30M30-70L18-30"), Brush.Line(Bark.Dark, 4));
        canvas.Inked(Shapes.Box(-23, -34, 46, 34), 8, BeachProps.Wood, rim: 6);
        canvas.Inked(Svg("M-32-68C-60-110-100-140-100-195A100 96 0 0 1 100-195C100-140 60-110 32-68Z"), Coral, () =>
        {
            // A Sun oval within a white one on Coral leaves five upright bands: coral, white, sun,
            // white, coral.
            canvas.DrawOval(0, -178, 68, 118, Brush.Fall(-290, -60, White, SheetLow));
            canvas.DrawOval(0, -178, 28, 118, Brush.Fall(-290, -60, Sun.Light, Sun.Base));
        }, rim: 7);
    }
}
