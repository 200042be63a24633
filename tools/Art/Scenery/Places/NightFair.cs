/*
 * Paints a fair at night from far to near: sky, stars and moon, beams of light, sea, coaster,
 * wheel, then the boards of the pier with pools of light, confetti and booths, and strings of
 * bulbs over it all. Pier is the height that joins the layers: the beams and the coaster's posts
 * end there, and the boardwalk begins there, so moving it moves them together. The booths and
 * props have heights of their own.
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

/// <summary>The fair on the pier at night, under its wheel.</summary>
static class NightFair
{
    const float Pier = 1010;

    public static void Paint(SKCanvas canvas)
    {
        canvas.Sky(960, 0x141A4E, 0x232C86, 0x5240B4, 0xB457C4, 0xFF94B4);
        canvas.Scatter(Band(0, 700), 260, 7, (near, random) => canvas.DrawPath(
            Shapes.Star(0, 0, random.Next(4, 12), 2, 4), Brush.Fill(White.WithAlpha((byte)(240 - 190 * near)))));
        canvas.Glow(760, 260, 330, Rgb(0xCFD8FF, 130));
        // Two arcs between the same points, the long way round at radius 84 and the short way back
        // at 70, leave a crescent.
        canvas.DrawPath(Svg("M770 180A84 84 0 1 0 838 296A70 70 0 0 1 770 180Z"), Brush.Fall(180, 350, White, Sun.Light));
        foreach (var (x, turn) in new[] { (-620, -20), (560, 16), (1400, -12) })
        {
            // A beam is a triangle with its tip at the origin, so it turns about its foot on the
            // pier. Its gradient is in the same local units and fades to nothing at the wide end,
            // 1000 up.
            canvas.At(x, Pier, () => canvas.DrawPath(
                Figure(0, 0, -120, -1000, 120, -1000), Brush.Fall(-1000, 0, White.WithAlpha(0), Rgb(0xFFE6F6, 80))), turn);
        }

        canvas.Sea(Band(900, Pier + 10), Rgb(0x8A62CC), Rgb(0x33359A));
        Coaster(canvas);
        canvas.At(-70, 570, () => LitWheel(canvas));
        canvas.Tinted(Rgb(0x9C84DC), () => canvas.Boardwalk(Pier));
        foreach (var (x, y, radius) in new[] { (0, 1300, 720), (-1000, 1420, 420), (1000, 1150, 480), (1230, 1560, 380) })
            canvas.DrawOval(x, y, radius, radius * .3f, Brush.Soft(Rgb(0xFFD08A, 130), 60));
        // Turns below 180 are enough, since a rectangle looks the same after half a turn.
        canvas.Scatter(Band(1060, 1920), 240, 2, (near, random) => canvas.At(0, 0, () =>
            canvas.DrawRect(-7, -3, 14, 6, Brush.Fill(Bright[random.Next(Bright.Length)].Light.WithAlpha(190))),
                random.Next(180), .6f + near));
        Booths(canvas);
        // Each string is 1200 long and starts where the last one ends, so the three hang as one
        // line from -1800 to 1800.
        foreach (int x in new[] { -1800, -600, 600 })
            canvas.Garland(new(x, 110), new(x + 1200, 110), 110, 74, tone => canvas.Bulb(0, 13, 12, tone.Light));
    }

    /// <summary>Around its hub.</summary>
    static void LitWheel(SKCanvas canvas)
    {
        canvas.Glow(0, 0, 520, Pink.Light.WithAlpha(110));
        BigWheel.Draw(canvas);
    }

    static void Coaster(SKCanvas canvas)
    {
        using var track = Svg("M-1760 700C-1620 700-1560 440-1400 440S-1190 800-1030 800S-900 610-780 610S-620 940-440 960");
        using var measure = new SKPathMeasure(track);
        // Posts stand 62 apart as measured along the track, so they are closer together in x where
        // it is steep. They are painted first, and the rails cover their tops.
        for (float along = 0; along < measure.Length; along += 62)
        {
            var top = measure.GetPosition(along);
            canvas.DrawLine(top.X, top.Y, top.X, Pier, Brush.Line(Grape.Dark, 9));
        }

        canvas.DrawPath(track, Brush.Line(Mint.Dark, 24));
        canvas.DrawPath(track, Brush.Line(Mint.Base, 15));
        for (float along = 0; along < measure.Length; along += 46)
            canvas.Bulb(measure.GetPosition(along).X, measure.GetPosition(along).Y, 5, Mint.Light);
        for (int car = 0; car < 3; car++)
        {
            // The cars stand 450, 528 and 606 along the track, each turned to its direction there:
            // a tangent of (.6, .8) gives about 53 degrees, downhill.
            measure.GetPositionAndTangent(450 + car * 78, out var place, out var way);
            canvas.At(place.X, place.Y, () => canvas.Inked(Svg("M-34-14V-62H-18L-8-44H24Q38-40 36-14Z"), Bright[car + 1], rim: 6),
                float.RadiansToDegrees(MathF.Atan2(way.Y, way.X)));
        }
    }

    static void Booths(SKCanvas canvas)
    {
        canvas.Glow(1020, 860, 560, Sun.Light.WithAlpha(90));
        canvas.At(1020, 1110, () =>
        {
            Tent(canvas, Coral);
            // Within the tent's scale, so the 11 bulbs, 52 apart, grow with it and stay on its
            // edge.
            for (int x = -260; x <= 260; x += 52) canvas.Bulb(x, -202, 6, Sun.Light);
        }, scale: 1.45f);
        canvas.At(470, 1060, () => Stall(canvas, Mint, "soft-ice-cream"), scale: .62f);
        canvas.At(-480, 1060, () => Stall(canvas, Pink, "lollipop"), scale: .62f);
        canvas.At(-1000, 1380, () => Stall(canvas, Blue, "teddy-bear"), scale: 1.15f);
        canvas.At(1330, 1560, () => Stall(canvas, Grape, "popcorn"), scale: 1.1f);
        canvas.At(-1520, 1560, () => Lamp(canvas), scale: 1.35f);
        canvas.Prop("carousel-horse", 830, 1580, 250);
        canvas.Prop("teddy-bear", 340, 1420, 140);
        // All strings run to one point at (-1330, 1600), which the gift, painted last, covers. The
        // colours start at the third entry of Bright, so it needs at least six.
        foreach (var (i, (x, y)) in new[] { (-1360, 1180), (-1270, 1230), (-1400, 1280), (-1310, 1320) }.Index())
        {
            canvas.DrawLine(x, y, -1330, 1600, Brush.Line(White.WithAlpha(190), 3));
            canvas.Puffs(Bright[i + 2], (x, y, 50));
        }

        canvas.Prop("wrapped-gift", -1330, 1660, 110);
    }
}
