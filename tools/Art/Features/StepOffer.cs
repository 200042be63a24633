/*
 * Draws the parts of a diving tower as separate pictures, together with the bay behind it and an
 * emblem. Sprites lists the parts with their sizes, while Backdrops hands Sky and Bay to the
 * seascape as painters of the clouds and the shore. Diver, Springboard and Ripples each serve two
 * pictures, so a change there shows in both, and the emblem borrows Mound from Shop. Later shapes
 * cover earlier ones, which fixes the order of the calls.
 */
using Art.Atlas;
using Art.Look;
using Art.Scenery;
using SkiaSharp;
using static Art.Features.Shop;
using static Art.Look.Palette;
using static Art.Look.Pen;

namespace Art.Features;

/// <summary>Diving Ladder: a tower in the bay with a deck for each step, and a penguin on its springboard.</summary>
sealed class StepOffer : FeatureArt
{
    /// <summary>
    /// The four colours run from light to dark, here and in the feathers.
    /// </summary>
    static readonly Tone s_steel = new("steel", 0xFFFFFF, 0xEAF4FF, 0xA9C4E8, 0x153F85);
    static readonly Tone s_feathers = new("feathers", 0x5B6FD0, 0x34439B, 0x28306F, 0x191D4A);

    protected override IEnumerable<Picture> Backdrops() => [Seascape.Noon.Paint("bay", new(520, 380), 2100, Sky, Bay)];

    /// <summary>
    /// The tone's name becomes part of the deck's picture name, so renaming a tone renames its
    /// deck. The diver is 100 units high, and scale 2.9 fits it to the 290 of its frame.
    /// </summary>
    protected override IEnumerable<Picture> Sprites() =>
    [
        .. new[] { Sun, Mint, Pink, Grape }.Select(tone =>
            new Picture($"deck-{tone.Name}", 820, 226, (canvas, body) => Deck(canvas, body, tone))),
        new("rails", 240, 1280, Rails),
        new("rungs", 150, 810, Rungs),
        new("top", 560, 420, (canvas, _) => Top(canvas)),
        new("board", 620, 36, Springboard),
        new("buoy", 124, 124, Buoy),
        new("diver", 280, 290, (canvas, body) => canvas.At(body.MidX, body.MidY, () => Diver(canvas), scale: 2.9f)),
        new("emblem", 720, 440, Emblem),
    ];

    static void Sky(SKCanvas canvas)
    {
        (int, int, int)[] clouds =
            [(-1350, 330, 330), (-820, 620, 240), (-160, 400, 190), (440, 590, 170), (950, 300, 300), (1420, 660, 250)];
        // x runs from -1350 to 1420, so zero lies near the middle of the clouds and not at a left
        // edge.
        foreach (var (x, y, size) in clouds) canvas.Cloud(x, y, size, 235);
    }

    static void Bay(SKCanvas canvas)
    {
        foreach (float x in new[] { -1230f, 1340 })
        {
            // The white oval is 30 wider on each side and 14 lower than the sand painted over it,
            // so the foam shows mostly along the near shore.
            canvas.DrawOval(x, 1210, 320, 54, Brush.Fill(White.WithAlpha(190)));
            canvas.DrawOval(x, 1196, 290, 52, Brush.Fall(1140, 1250, Rgb(0xFFEDB8), Rgb(0xF8C26C)));
        }

        // Palm and cabin stand on the left sandbank, which spans x -1520 to -940, and the
        // lighthouse on the right one; moving a bank means moving these too.
        canvas.At(-1380, 1196, () => BeachProps.Palm(canvas, 90), scale: .62f);
        canvas.At(-1130, 1204, () => BeachProps.Cabin(canvas, Coral), scale: .7f);
        canvas.At(1340, 1200, () => BeachProps.Lighthouse(canvas), scale: 1.3f);
        (string, int, int, int)[] swimmers =
            [("spouting-whale", -1250, 1560, 340), ("dolphin", 950, 1530, 270), ("ring-buoy", -780, 1310, 130)];
        foreach (var (emoji, x, y, size) in swimmers)
        {
            // Ripples go first and below the emoji's centre, so that it seems to rise out of them.
            // The dolphin, size 270 at y 1530, gets them at 1627.2 with radius 148.5.
            Ripples(canvas, x, y + size * .36f, size * .55f);
            canvas.Stamp(emoji, x, y, size);
        }
    }

    static void Ripples(SKCanvas canvas, float x, float y, float radius)
    {
        canvas.DrawOval(x, y, radius * .7f, radius * .17f, Brush.Fill(White.WithAlpha(130)));
        canvas.DrawOval(x, y, radius, radius * .26f, Brush.Line(White.WithAlpha(170), 6));
    }

    static void Deck(SKCanvas canvas, SKRect body, Tone tone)
    {
        // The steel brackets reach from x -44 to 26 and go first, so that the slab covers the part
        // inside the body.
        foreach (float y in new[] { 44f, 150 }) Board(canvas, -44, y, 70, 22, s_steel, 8);
        Slab.Draw(canvas, body, 44, tone, 18);
        // The 18 taken off is the same number that Slab.Draw gets above, so the stripes and the
        // well stay on the front face; change both together.
        var face = new SKRect(0, 0, body.Right, body.Bottom - 18);
        canvas.Within(face, 44, () =>
        {
            // The lines lean 70 to the left on their way down, so the loop runs 60 past the right
            // edge to fill the lower corner. The first one slips under the well, which is why the
            // well is painted later.
            for (float x = 520; x < body.Right + 60; x += 84)
                canvas.DrawLine(x, -30, x - 70, 250, Brush.Line(White.WithAlpha(48), 38));
        });
        var well = new SKRect(18, 16, 482, face.Bottom - 12);
        // Growing the box by 3 and the radius from 30 to 33 keeps the dark edge equally wide
        // around the corners.
        canvas.Round(well.Grow(3), 33, Brush.Fill(tone.Deep.WithAlpha(130)));
        canvas.Round(well, 30, Brush.Fall(well, White, Mix(White, tone.Light, .55f)));
    }

    static void Rails(SKCanvas canvas, SKRect body)
    {
        foreach (float x in new[] { 50f, 190 })
        {
            // The ripples come first so that the rail, which ends at y 1248, stands in them.
            Ripples(canvas, x, 1246, 50);
            var rail = new SKRect(x - 14, 0, x + 14, 1248);
            canvas.Round(rail.Grow(4), 14, Brush.Fill(s_steel.Dark));
            canvas.Round(rail, 10, Brush.Slope(new(rail.Left, 0), new(rail.Right, 0), [White, s_steel.Base, s_steel.Deep]));
            // Nine bands from y 60 to 1140; the last ends at 1196, above the ripples.
            for (float y = 60; y < 1200; y += 135)
                canvas.DrawRect(Shapes.Box(rail.Left, y, rail.Width, 56), Brush.Fill(Coral.Base.WithAlpha(235)));
            canvas.DrawLine(x - 6, 14, x - 6, 1230, Brush.Line(White.WithAlpha(140), 5));
        }
    }

    static void Rungs(SKCanvas canvas, SKRect body)
    {
        // Nine rungs, the last from y 753 to 777. That leaves 33 free at both top and bottom, so
        // the step of 90 would carry on into a second picture set right below.
        for (float y = 33; y < body.Bottom; y += 90)
            Slab.Draw(canvas, Shapes.Box(6, y, 138, 24), 8, Seaside.Wood, 7, 4, shadow: false);
    }

    /// <summary>The platform under the board, with its handrails and bunting.</summary>
    static void Top(SKCanvas canvas)
    {
        Stroke(canvas, "M44 360 V20", s_steel.Base, 12, s_steel.Dark);
        Outlined(canvas, "M52 24 Q100 14 168 56 Q104 66 52 98Z", Coral);
        canvas.DrawCircle(44, 16, 12, Brush.Fill(Sun.Base));
        foreach (string rail in new[] { "M44 360 V250 Q44 200 94 200 H330 Q380 200 380 250 V360", "M184 360 V204" })
        {
            // The dark stroke of 26 under the steel one of 18 leaves an edge of 4 on both sides.
            Stroke(canvas, rail, s_steel.Dark, 26);
            Stroke(canvas, rail, s_steel.Base, 18);
        }

        // Pennants 44 wide hang 58 apart, from x 96 to 328, and start at y 214, just under the
        // rail centred at 200.
        foreach (var (index, tone) in new[] { Sun, Pink, Mint, Coral, Grape }.Index())
            canvas.At(96 + index * 58, 214, () => Outlined(canvas, "M-22 0 H22 L0 48Z", tone));
        Board(canvas, 400, 326, 60, 34, Coral, 16);
        // Pole and handrails end at y 360, or 356 and above for none of them, so the slab from 350
        // down must follow to hide their feet.
        Slab.Draw(canvas, Shapes.Box(12, 350, 500, 54), 20, Blue, 14);
        for (float x = 52; x < 500; x += 70) canvas.DrawCircle(x, 371, 7, Brush.Fill(White.WithAlpha(200)));
    }

    static void Springboard(SKCanvas canvas, SKRect body)
    {
        Slab.Draw(canvas, body, 16, Sun, 10, 4, shadow: false);
        // Three grips, at 470, 514 and 558 for a width of 620. Their y counts from 0 and not from
        // body.Top, so a caller has to move the canvas instead of the box, as Emblem does.
        for (float x = body.Right - 150; x < body.Right - 30; x += 44)
            canvas.Round(Shapes.Box(x, 3, 22, 21), 5, Brush.Fill(Coral.Base));
    }

    static void Buoy(SKCanvas canvas, SKRect body) => canvas.At(body.MidX, body.MidY, () =>
    {
        canvas.DrawCircle(0, 0, 62, Brush.Fill(Blue.Dark));
        canvas.DrawCircle(0, 0, 58, Brush.Fall(-58, 58, White, s_steel.Base, s_steel.Deep));
        // The arcs are wedges that run to the centre; the two discs painted next cover their inner
        // part and leave a ring.
        for (int i = 0; i < 4; i++)
            canvas.DrawArc(Shapes.Around(0, 0, 116, 116), 22 + i * 90, 46, true, Brush.Fall(-58, 58, Coral.Light, Coral.Base));
        canvas.DrawCircle(0, 0, 39, Brush.Fill(Blue.Dark));
        canvas.DrawCircle(0, 0, 35, Brush.Fall(-35, 35, Blue.Deep, Blue.Base));
    });

    /// <summary>100 high, around the origin.</summary>
    static void Diver(SKCanvas canvas)
    {
        // Shapes in BothSides are given for the right half only. Wings and feet come before the
        // body, which hides where they join it.
        BothSides(canvas, () =>
        {
            Outlined(canvas, "M20 -4 Q36 -12 44 -30 Q50 -8 26 12Z", s_feathers);
            Outlined(canvas, "M4 40 H18 Q28 44 26 47 H3Z", Sun);
        });
        Outlined(canvas, "M0 -46 C24 -46 27 -20 28 -2 C36 30 22 42 0 42 C-22 42 -36 30 -28 -2 C-27 -20 -24 -46 0 -46Z", s_feathers);
        canvas.DrawPath(Svg("M0 -24 C10 -36 23 -24 20 -4 C28 28 16 39 0 39 C-16 39 -28 28 -20 -4 C-23 -24 -10 -36 0 -24Z"),
            Brush.Fall(-20, 40, White, White, s_steel.Deep));
        Outlined(canvas, "M-23 -29 C-18 -53 18 -53 23 -29 Q0 -37 -23 -29Z", Coral);
        Stroke(canvas, "M-13 -40 Q-9 -44 -3 -45", White.WithAlpha(190), 2.4f);
        Stroke(canvas, "M-25 -19 H25", Mint.Deep, 4);
        BothSides(canvas, () =>
        {
            // Radii 10.4, 9.2 and 7 leave a dark edge of 1.2 and a mint frame of 2.2 around the
            // glass. The strap is already painted, so the goggles cover its middle.
            canvas.DrawCircle(10.5f, -19, 10.4f, Brush.Fill(Mint.Dark));
            canvas.DrawCircle(10.5f, -19, 9.2f, Brush.Fill(Mint.Base));
            canvas.DrawCircle(10.5f, -19, 7, Brush.Fall(-26, -12, White, Blue.Light));
            canvas.DrawOval(9.5f, -18.5f, 3.2f, 4, Brush.Fill(Ink));
            canvas.DrawOval(15, -4, 3.8f, 2.4f, Brush.Fill(Pink.Light));
        });
        // These stay out of BothSides because they are not mirrored: both sit 1 left of their
        // pupils at -9.5 and 9.5, as if lit from one side.
        foreach (float x in new[] { -10.5f, 8.5f }) canvas.DrawCircle(x, -20.2f, 1.3f, Brush.Fill(White));
        Outlined(canvas, "M-6 -8 Q0 -12 6 -8 Q3 -1 0 -1 Q-3 -1 -6 -8Z", Sun);

        // Serves as outline and as clip, so the white bands, drawn longer than the ring is high,
        // end at its edge.
        const string Ring = "M-29 8 C-46 10 -42 33 0 33 C42 33 46 10 29 8 Q22 17 0 17 Q-22 17 -29 8Z";
        Outlined(canvas, Ring, Pink);
        Inside(canvas, Svg(Ring), () => BothSides(canvas, () => Stroke(canvas, "M13 12 L19 36", White.WithAlpha(230), 9)));
    }

    static void Emblem(SKCanvas canvas, SKRect body)
    {
        canvas.Glow(body.MidX, 220, 210, Blue.Light.WithAlpha(170));
        canvas.At(50, 372, () => Springboard(canvas, Shapes.Box(0, 0, 620, 36)));
        // Both heaps are alike, five coins each, since Mound seeds its randomness with the 3.
        foreach (float x in new[] { 150f, 570 }) canvas.At(x, 346, () => Mound(canvas, 0, 0, 3, 60));
        // At scale 3.5 the feet, at 47 below the diver's origin, come to y 370.5, right on the
        // board's top at 372.
        canvas.At(body.MidX, 206, () => Diver(canvas), scale: 3.5f);
        foreach (var (x, y, size) in new[] { (110, 130, 26), (620, 110, 22), (540, 40, 14) }) Sparkle(canvas, x, y, size);
    }
}
