/*
 * Draws the parts of a beach cinema by night: a backdrop, separate sprites for screen, film, beam,
 * projector, reel, chairs and watchers, and an emblem. Backdrops gives Sky and Beach to the
 * seascape to paint, while Sprites pairs each name and size with a method. Chair and Lights serve
 * both the backdrop and the sprites, and Reel serves its own sprite and the emblem, so a change to
 * one of them shows in several pictures. Left and right halves are often one drawing, mirrored by
 * a side of -1 or 1.
 */
using Art.Atlas;
using Art.Look;
using Art.Scenery;
using SkiaSharp;
using static Art.Look.Palette;
using static Art.Look.Pen;

namespace Art.Features;

/// <summary>Deckchair Cinema: a sail between two masts, a projector, and two toys that watch from their deckchairs.</summary>
sealed class WatchAndWinOffer : FeatureArt
{
    static readonly Seascape s_nightfall = new(
        [0x22134F, 0x3F1C7D, 0x6A32B8, 0xB45CC8, 0xFF9FB4], [0xD986C8, 0x5A3FB0, 0x4A56C0], Rgb(0xFFD9F0, 110), Rgb(0xD6AEF0));

    static readonly Tone s_snow = new("snow", 0xFFFFFF, 0xF3ECFF, 0xC9B8EC, 0x3F1C7D);

    protected override IEnumerable<Picture> Backdrops() => [s_nightfall.Paint("nightfall", new(1000, 380), 1210, Sky, Beach)];

    /// <summary>
    /// Methods that take only a canvas draw round their own origin and need moving into place;
    /// those that take body work from its edges. Sail is moved across only, so its heights count
    /// from the top of the picture.
    /// </summary>
    protected override IEnumerable<Picture> Sprites() =>
    [
        new("sail", 1080, 1120, (canvas, body) => canvas.At(body.MidX, 0, () => Sail(canvas))),
        new("film", 860, 380, Film),
        new("frame", 250, 270, Frame),
        new("beam", 430, 220, Beam),
        new("projector", 420, 240, (canvas, body) => canvas.At(body.MidX, body.MidY, () => Projector(canvas))),
        new("reel", 112, 112, (canvas, body) => canvas.At(body.MidX, body.MidY, () => Reel(canvas))),
        .. new[] { Coral, Mint }.Select(tone => Figure($"chair-{tone.Name}", 260, 280, canvas => Chair(canvas, tone))),
        Figure("bear", 200, 250, Bear),
        Figure("rabbit", 200, 250, Rabbit),
        new("emblem", 720, 440, Emblem),
    ];

    /// <summary>
    /// At 2.6 the chair's width of 260 comes to 100 drawing units, which is the full width of
    /// Chair.
    /// </summary>
    static Picture Figure(string name, float width, float height, Action<SKCanvas> draw) =>
        Picture.Centred(name, width, height, draw, scale: 2.6f);

    static void Sky(SKCanvas canvas)
    {
        // As low goes from 0 to 1 the stars fade from an alpha of 240 to 50. The cast to byte
        // relies on that range: a low above about 1.26 would turn the number negative and wrap it.
        canvas.Scatter(Backdrop.Band(20, 820), 170, 5, (low, random) =>
            canvas.DrawCircle(0, 0, 2.5f + 4 * random.NextSingle(), Brush.Fill(White.WithAlpha((byte)(240 - 190 * low)))));
        canvas.Stamp("crescent-moon", 1000, 380, 240);
    }

    static void Beach(SKCanvas canvas)
    {
        foreach (int side in new[] { -1, 1 })
        {
            canvas.At(side * 1500, 1480, () => BeachProps.Palm(canvas, side * -110), scale: 1.15f);
            Seaside.Shadow(canvas, side * 740, 1270, 70);
            // The post is centred on 740 and ends at 470 + 800 = 1270, the height of its shadow;
            // change both together.
            Seaside.Post(canvas, Shapes.Box(side * 740 - 13, 470, 26, 800));
            Lights(canvas, new(side * 1420, 760), new(side * 740, 490), 120, 9);
        }

        // Painted after palms and posts, so the chairs stand in front of them. Each comes out 250
        // wide.
        foreach (var (x, y, tone) in new[] { (-1160, 1620, Sun), (-780, 1540, Blue), (790, 1550, Pink), (1180, 1640, Green) })
            canvas.At(x, y, () => Chair(canvas, tone), scale: 2.5f);
        canvas.Prop("popcorn", -960, 1790, 130);
        canvas.Prop("tropical-drink", 980, 1780, 120);
    }

    /// <summary>A sagging string of coloured bulbs.</summary>
    static void Lights(SKCanvas canvas, SKPoint from, SKPoint to, float sag, int count)
    {
        // The factor 4t(1 - t) is 0 at both ends and 1 halfway, so sag is the full droop in the
        // middle. On the sail's string, from y 56 to 56 with a sag of 34, t = .25 gives 81.5 and t
        // = .5 gives 90.
        SKPoint At(float t) => new(float.Lerp(from.X, to.X, t), float.Lerp(from.Y, to.Y, t) + sag * 4 * t * (1 - t));
        // The curve is drawn as 40 short straight pieces; a much longer string may need more to
        // look smooth.
        for (int i = 0; i < 40; i++) canvas.DrawLine(At(i / 40f), At((i + 1) / 40f), Brush.Line(Ink, 5));
        Tone[] tones = [Sun, Pink, Mint, Coral];
        for (int i = 0; i < count; i++)
        {
            // The half step keeps bulbs off the ends: with 9, the first sits at t = .056 and the
            // last at .944. The centre hangs 17 below the cord and the bulb reaches 15 up, so its
            // top is 2 under the cord. Colours repeat after four bulbs.
            var (bulb, tone) = (At((i + .5f) / count) + new SKPoint(0, 17), tones[i % tones.Length]);
            canvas.Glow(bulb.X, bulb.Y, 46, tone.Light.WithAlpha(210));
            canvas.DrawOval(bulb.X, bulb.Y, 12, 15, Brush.Radial(bulb.X, bulb.Y, 16, [White, tone.Light, tone.Base]));
        }
    }

    /// <summary>
    /// Order matters: masts first, then the cloth, then the ropes that reach over the masts, and
    /// the lights in front.
    /// </summary>
    static void Sail(SKCanvas canvas)
    {
        foreach (int side in new[] { -1, 1 })
        {
            Seaside.Shadow(canvas, side * 500, 1090, 70);
            Seaside.Post(canvas, Shapes.Box(side * 500 - 15, 40, 30, 1050));
            canvas.At(side * 500, 30, () =>
                Outlined(canvas, Shapes.Star(0, 0, 28, 15), Brush.Fall(-28, 28, Sun.Light, Sun.Base), Sun.Dark, 6));
        }

        // The sides bow inwards between the corners, as if pulled tight: the top dips from 92 to
        // 121, the foot rises from 896 to 873 and each side draws in from 470 to 455.
        using var cloth = Svg("M-470 92 Q0 150 470 92 Q440 490 470 896 Q0 850 -470 896 Q-440 490 -470 92Z");
        canvas.DrawPath(cloth, Brush.Soft(Sun.Light.WithAlpha(170), 20));
        Outlined(canvas, cloth, Brush.Radial(0, 500, 640, [White, Sheet, Rgb(0xE9D2F6)], [0, .6f, 1]), Grape.Dark, 10);
        Inside(canvas, cloth, () =>
        {
            for (float x = -330; x < 400; x += 220) canvas.DrawLine(x, 80, x, 900, Brush.Line(Grape.Light.WithAlpha(40), 4));
            // Clipped to the cloth, only the inner 15 of the 30 shows, so the border never spills
            // over the outline.
            canvas.DrawPath(cloth, Brush.Line(Pink.Base, 30));
            // White dashes of 44 with gaps of 44 let the pink show through as stripes. The butt
            // cap keeps them equal; a round cap would add 15 to each end and shrink the gaps to
            // 14.
            var stitches = Brush.Line(White, 30);
            (stitches.PathEffect, stitches.StrokeCap) = (SKPathEffect.CreateDash([44, 44], 0), SKStrokeCap.Butt);
            canvas.DrawPath(cloth, stitches);
        });
        // Each pull leads away from the cloth, up at the top corners and down at the lower ones.
        // The rope ends at 516, just past the outer edge of the mast, which spans 485 to 515.
        foreach (var (side, y, pull) in new[] { (-1, 116, -24), (1, 116, -24), (-1, 872, 26), (1, 872, 26) })
        {
            Stroke(canvas, $"M{side * 448} {y} L{side * 486} {y + pull} H{side * 516}", Seaside.Wood.Light, 10, Seaside.Wood.Dark);
            canvas.DrawCircle(side * 446, y, 10, Brush.Line(Sun.Deep, 6));
        }

        Lights(canvas, new(-500, 56), new(500, 56), 34, 13);
    }

    static void Film(SKCanvas canvas, SKRect body)
    {
        canvas.Round(body, 22, Brush.Fall(body, Grape.Deep, Grape.Dark));
        // Holes are 32 wide and 20 apart. At a width of 860 the last starts at 804 and ends at
        // 836, leaving the same 24 as on the left; another width may end unevenly.
        for (float x = 24; x < body.Right - 30; x += 52)
        {
            foreach (float y in new[] { 14, body.Bottom - 40 }) canvas.Round(Shapes.Box(x, y, 32, 26), 7, Brush.Fill(Sheet));
        }
    }

    static void Frame(SKCanvas canvas, SKRect body) => canvas.Within(body, 20, () =>
    {
        // The radius of 210 just covers the farthest corner, about 207 from the centre of light.
        // The rays reach 420 and are cut off by the rounded frame.
        canvas.DrawRect(body, Brush.Radial(body.MidX, 105, 210, [White, Grape.Light, Grape.Base]));
        using var rays = Shapes.Star(body.MidX, 105, 420, 60, 12);
        canvas.DrawPath(rays, Brush.Fill(White.WithAlpha(56)));
    });

    static void Beam(SKCanvas canvas, SKRect body)
    {
        // The light is strongest at the narrow foot, 28 wide at the projector's end, and fades to
        // nothing at the wide top. The polygon stops 10 short of the sides and foot, which leaves
        // room for the blur.
        var paint = Brush.Fall(0, body.Bottom, Sun.Light.WithAlpha(0), Sun.Light.WithAlpha(90), White.WithAlpha(230));
        paint.MaskFilter = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, 3);
        canvas.DrawPath(Shapes.Polygon(new(10, 0), new(body.Right - 10, 0), new(body.MidX + 14, 210), new(body.MidX - 14, 210)),
            paint);
    }

    static void Projector(SKCanvas canvas)
    {
        Seaside.Table(canvas, 0, 20, 250, 88);
        Slab.Draw(canvas, Shapes.Box(-92, -100, 184, 116), 26, Blue, 14, shadow: false);
        canvas.DrawCircle(0, -50, 38, Brush.Fill(Blue.Dark));
        canvas.DrawCircle(0, -50, 32, Brush.Fall(-82, -18, White, Sun.Light, Sun.Base));
        canvas.DrawPath(Svg("M-8 -64 L15 -50 L-8 -36Z"), Brush.Fill(Coral.Base).Rounded(6));
        foreach (float x in new[] { -64f, 64 }) canvas.DrawCircle(x, -26, 9, Brush.Fill(x < 0 ? Green.Light : Coral.Light));
        canvas.Prop("popcorn", -160, 116, 104);
        canvas.Prop("tropical-drink", 160, 116, 92);
    }

    static void Reel(SKCanvas canvas)
    {
        canvas.DrawCircle(0, 0, 55, Brush.Fill(Sun.Dark));
        canvas.DrawCircle(0, 0, 50, Brush.Radial(0, 0, 50, [Sun.Light, Sun.Light, Sun.Base]));
        // Each hole is drawn straight above the hub and turned by a multiple of 72, so five fill
        // the circle. They span 17 to 41 from the centre, clear of the hub at 7 and the rim at 50.
        for (int i = 0; i < 5; i++) canvas.At(0, 0, () => canvas.DrawCircle(0, -29, 12, Brush.Fill(Grape.Dark)), i * 72);
        canvas.DrawCircle(0, 0, 7, Brush.Fill(Sun.Dark));
    }

    /// <summary>From behind, 100 wide.</summary>
    static void Chair(SKCanvas canvas, Tone tone)
    {
        var wood = Seaside.Wood;
        Ground(canvas, 92, 48);
        // The rear legs come before the cloth, which hides their upper parts; the front frame
        // comes last and covers the cloth's side edges.
        Stroke(canvas, "M-42 10 L-31 40 M42 10 L31 40 M-46 8 H46", wood.Deep, 5, wood.Dark);
        const string Cloth = "M-31 -44 H31 L33 16 Q0 38 -33 16Z";
        Outlined(canvas, Cloth, tone);
        // The stripes run past the cloth at both ends and rely on the clip to finish exactly at
        // its curved foot.
        Inside(canvas, Svg(Cloth), () => Stroke(canvas, "M-19 -50 L-21 40 M0 -50 V40 M19 -50 L21 40", White.WithAlpha(225), 9));
        Stroke(canvas, "M-34 -46 L-41 47 M34 -46 L41 47 M-34 -45 H34 M-40 34 H40", wood.Base, 5.5f, wood.Dark);
    }

    static void Bear(SKCanvas canvas)
    {
        // Ears come before the head, which covers their lower parts. The bear is seen from behind,
        // so it gets a stitched seam and no face.
        foreach (int side in new[] { -1, 1 }) canvas.At(side * 23, -20, () => Outlined(canvas, Oval(11, 11), Seaside.Wood));
        canvas.At(0, 8, () => Outlined(canvas, Oval(31, 29), Seaside.Wood));
        Stroke(canvas, "M0 -18 V20 M-3 -10 H3 M-3 -2 H3 M-3 6 H3", Seaside.Wood.Deep, 1.4f);
    }

    static void Rabbit(SKCanvas canvas)
    {
        // The turn has the sign of side, so the ears lean apart. The bow is drawn last to lie over
        // the head.
        foreach (int side in new[] { -1, 1 }) canvas.At(side * 14, -22, () => Outlined(canvas, Oval(8, 23), s_snow), side * 12);
        canvas.At(0, 14, () => Outlined(canvas, Oval(28, 25), s_snow));
        canvas.At(17, -5, () => Outlined(canvas, "M0 0 L-11 -7 V7Z M0 0 L11 -7 V7Z", Pink), 24);
    }

    /// <summary>
    /// Two half arcs, because an SVG arc that ends where it starts draws nothing. Oval(8, 23) is 16
    /// wide and 46 high round the origin. Whole numbers also keep the path text free of a culture's
    /// decimal comma.
    /// </summary>
    static string Oval(int across, int up) => $"M-{across} 0 A{across} {up} 0 1 1 {across} 0 A{across} {up} 0 1 1 -{across} 0Z";

    static void Emblem(SKCanvas canvas, SKRect body)
    {
        canvas.Glow(body.MidX, 230, 200, Grape.Light.WithAlpha(170));
        canvas.At(170, 290, () => Reel(canvas), 12, 1.9f);
        canvas.Stamp("clapper-board", 556, 280, 240, 12);
        // Stamped after the reel and the clapper board, so the popcorn overlaps both.
        canvas.Stamp("popcorn", body.MidX, 236, 370);
        foreach (var (x, y, size) in new[] { (110, 110, 26), (610, 90, 22), (210, 50, 14) }) Sparkle(canvas, x, y, size);
    }
}
