/*
 * Draws the art for two friends in swim rings: the figures, their loose parts, a ball, gift
 * chests, two water backdrops and an emblem that puts friends and ball together. Sprites lists all
 * the pictures; the small ones go through Figure, which scales a square of 100 to the asked size,
 * so 340 means 3.4 pixels to a unit. A friend is layered from RingBack, body, face, RingFront and
 * paws, in that order, to look as if sitting inside the ring. Ring does the painting for swim
 * rings of any proportion.
 */
using Art.Atlas;
using Art.Look;
using Art.Scenery;
using SkiaSharp;
using static Art.Look.Palette;
using static Art.Look.Pen;

namespace Art.Features;

/// <summary>Bring a Pal: two friends in swim rings with a ball between them, and the chests that friends bring.</summary>
sealed class InviteFriends : FeatureArt
{
    protected override IEnumerable<Picture> Sprites() =>
    [
        Figure("panda", 340, canvas => Pal(canvas, "panda", Coral, Rgb(0x5E4F94))),
        Figure("monkey", 340, canvas => Pal(canvas, "monkey-face", Sun, Rgb(0xB5764F))),
        Figure("ring-back", 340, canvas => RingBack(canvas, Coral)),
        Figure("ring-front", 340, canvas => RingFront(canvas, Coral)),
        Figure("free-ring", 200, FreeRing),
        Figure("ball", 160, Ball),
        .. new[] { Blue, Coral, Grape }.Select(tone => Figure($"chest-{tone.Name}", 220, canvas => Chest(canvas, tone))),
        new("bay", 824, 520, Bay),
        new("lane", 824, 220, Lane),
        new("emblem", 720, 440, Emblem),
    ];

    /// <summary>Drawn in a square of 100 around the origin.</summary>
    static Picture Figure(string name, int size, Action<SKCanvas> draw) =>
        Picture.Centred(name, size, size, draw, scale: size / 100f);

    static void Pal(SKCanvas canvas, string face, Tone ring, SKColor paws)
    {
        // The order makes the depth: the front of the ring hides the lower body, and the paws come
        // last to rest on the ring.
        RingBack(canvas, ring);
        canvas.DrawOval(0, 16, 20, 18, Brush.Fill(paws));
        canvas.Stamp(face, 0, -14, 66);
        RingFront(canvas, ring);
        foreach (int side in new[] { -1, 1 })
        {
            canvas.DrawOval(side * 17, 21, 7.2f, 6.2f, Brush.Fill(ring.Dark));
            canvas.DrawOval(side * 17, 20.6f, 6, 5, Brush.Fill(paws));
            canvas.DrawOval(side * 17 - 1.5f, 18.6f, 2.4f, 1.2f, Brush.Fill(White.WithAlpha(90)));
        }
    }

    static void RingBack(SKCanvas canvas, Tone tone)
    {
        canvas.DrawOval(0, 32, 48, 14, Brush.Fill(White.WithAlpha(70)));
        canvas.DrawOval(0, 32, 48, 14, Brush.Line(White.WithAlpha(220), 1.6f));
        // Water seen through the hole. It is 9 high from its centre where the hole is 8, so the
        // ring painted next hides its edge.
        canvas.DrawOval(0, 14, 22, 9, Brush.Fill(Blue.Deep));
        Ring(canvas, tone, Shapes.Around(0, 20, 88, 44), Shapes.Around(0, 14, 44, 16));
    }

    /// <summary>
    /// Repaints the same ring but keeps only what lies below y = 14, the middle of the hole. Both
    /// rectangles must equal those in RingBack, or the halves won't join.
    /// </summary>
    static void RingFront(SKCanvas canvas, Tone tone) => canvas.Within(new SKRect(-50, 14, 50, 50), 0, () =>
        Ring(canvas, tone, Shapes.Around(0, 20, 88, 44), Shapes.Around(0, 14, 44, 16)));

    static void Ring(SKCanvas canvas, Tone tone, SKRect outer, SKRect hole)
    {
        using var ring = Oval(outer).Op(Oval(hole), SKPathOp.Difference);
        canvas.DrawPath(ring, Brush.Fall(outer, tone.Light, tone.Base));
        Inside(canvas, ring, () =>
        {
            // Twice the ring's size, so the white wedges overshoot it and are cut to its outline.
            // They are 38 degrees wide and centred on the diagonals, the first from 26 to 64.
            var reach = Shapes.Around(hole.MidX, hole.MidY, outer.Width * 2, outer.Height * 2);
            for (int i = 0; i < 4; i++) canvas.DrawArc(reach, 26 + 90 * i, 38, useCenter: true, Brush.Fill(White));
            canvas.DrawOval(outer.Lower(-2).Grow(2), Brush.Soft(tone.Dark.WithAlpha(90), 2).AsLine(9));
        });
        // Runs halfway between the hole and the outer edge. Skia's angles go clockwise from the
        // right, so 70 to 106 puts the highlight at the bottom, on the near side.
        var shine = new SKRect(
            (outer.Left + hole.Left) / 2, (outer.Top + hole.Top) / 2, (outer.Right + hole.Right) / 2, hole.Bottom + 6);
        canvas.DrawArc(shine, 70, 36, useCenter: false, Brush.Line(White.WithAlpha(150), 2.4f));
        canvas.DrawPath(ring, Brush.Line(tone.Dark, 1.7f));
    }

    static SKPath Oval(SKRect box)
    {
        // Two half arcs are needed, since an SVG arc that ends where it starts draws nothing. The
        // invariant format keeps decimal points, as a decimal comma would break the path. A box 88
        // by 44 gives "a44 22 0 1 0".
        string half = FormattableString.Invariant($"a{box.Width / 2} {box.Height / 2} 0 1 0");
        return Svg(FormattableString.Invariant($"M{box.Left} {box.MidY} {half} {box.Width} 0 {half} {-box.Width} 0Z"));
    }

    static void FreeRing(SKCanvas canvas)
    {
        // Its radius of 30 exceeds the hole's 27, so no gap shows inside the ring.
        canvas.DrawCircle(0, 0, 30, Brush.Fall(-30, 30, Green.Light, Green.Base));
        Ring(canvas, Coral, Shapes.Around(0, 0, 94, 94), Shapes.Around(0, 0, 54, 54));
        Stroke(canvas, "M-13 0H13M0 -13V13", White, 8, Green.Dark);
    }

    static void Ball(SKCanvas canvas)
    {
        var box = Shapes.Around(0, 0, 92, 92);
        SKColor[] panels = [Coral.Base, White, Sun.Base, White, Blue.Base, White];
        // Panels are 60 degrees apart but 60.5 wide; the small overlap stops hairlines from
        // showing between them.
        for (int i = 0; i < panels.Length; i++) canvas.DrawArc(box, i * 60, 60.5f, useCenter: true, Brush.Fill(panels[i]));
        canvas.DrawOval(box, Brush.Radial(0, 0, 46, [White.WithAlpha(70), White.WithAlpha(0), Blue.Dark.WithAlpha(70)]));
        canvas.DrawCircle(0, 0, 10, Brush.Fill(White));
        canvas.DrawCircle(0, 0, 10, Brush.Line(Blue.Dark, 2));
        canvas.DrawOval(box, Brush.Line(Blue.Dark, 4));
    }

    static void Chest(SKCanvas canvas, Tone tone)
    {
        Ground(canvas, 80);
        Outlined(canvas, "M-42 0H42L39 34Q38 40 32 40H-32Q-38 40 -39 34Z", tone);
        Outlined(canvas, "M-44 2V-10Q-44 -36 -20 -36H20Q44 -36 44 -10V2Z", tone);
        Stroke(canvas, "M-14 -28H12", White.WithAlpha(170), 3.5f);
        foreach (int side in new[] { -1, 1 }) Board(canvas, side * 26 - 5, -37, 10, 78, Sun);
        // Covers the joint, where the lid reaches down to 2 over a base that starts at 0.
        Board(canvas, -46, -3, 92, 9, Sun);
        canvas.At(0, 4, () =>
        {
            canvas.DrawCircle(0, 0, 30, Brush.Fill(tone.Dark));
            Ring(canvas, Mint, Shapes.Around(0, 0, 94, 94), Shapes.Around(0, 0, 44, 44));
        }, scale: .34f);
    }

    static void Bay(SKCanvas canvas, SKRect body) => Seaside.Framed(canvas, body, () =>
    {
        Seaside.Sky(canvas, body, 240, Seaside.Noon);
        Seaside.Sun(canvas, 730, 84, 44);
        Seaside.Cloud(canvas, 130, 84, .9f);
        Seaside.Cloud(canvas, 590, 130, .55f);
        canvas.Stamp("desert-island", 76, 196, 120);
        canvas.Stamp("sailboat", 770, 206, 76);
        // Painted last so that the water covers the feet of the island and the hull of the boat.
        Seaside.Sea(canvas, body, 234);
    });

    static void Lane(SKCanvas canvas, SKRect body) => Seaside.Framed(canvas, body, () =>
    {
        canvas.DrawRect(body, Brush.Fall(body, Rgb(0x7FE3F0), Blue.Base));
        Ripples(canvas, body);
    });

    static void Ripples(SKCanvas canvas, SKRect body)
    {
        for (int row = 0; row < 4; row++)
        {
            // Odd rows start 80 further right, half the spacing of 160, so the ripples are
            // staggered. The four rows, at 34 to 184, suit a height of 220, while the width
            // follows the body.
            for (float x = 30 + row % 2 * 80; x < body.Width; x += 160)
                canvas.At(x, 34 + row * 50, () => Stroke(canvas, "M0 0q12 12 24 0q12 12 24 0", White.WithAlpha(100), 4));
        }
    }

    static void Emblem(SKCanvas canvas, SKRect body)
    {
        canvas.Glow(body.MidX, 230, 210, Sun.Light.WithAlpha(150));
        // The friends stand 165 either side of the middle, half of 100 × 3.3, so their squares
        // just meet there.
        canvas.At(195, 230, () => Pal(canvas, "panda", Coral, Rgb(0x5E4F94)), -5, 3.3f);
        canvas.At(525, 230, () => Pal(canvas, "monkey-face", Sun, Rgb(0xB5764F)), 5, 3.3f);
        canvas.At(body.MidX, 66, () => Ball(canvas), 20, 1.2f);
        foreach (var (x, y, size) in new[] { (44, 130, 24), (680, 110, 28), (262, 40, 14) }) Sparkle(canvas, x, y, size);
    }
}
