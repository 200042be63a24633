/*
 * Draws a lifeguard's beach with a hut on posts, and the mascot floating in a swim ring. Ring
 * paints half a ring per call, so the swimmer needs two calls with the mascot between them.
 */
using Art.Atlas;
using Art.Icons;
using Art.Look;
using SkiaSharp;
using static Art.Look.Palette;

namespace Art.Features;

/// <summary>Support is the lifeguard of the beach: the mascot in its ring, with a letter for the hut.</summary>
sealed class Support : FeatureArt
{
    protected override IEnumerable<Picture> Sprites() =>
    [
        new("station", 804, 320, (canvas, body) => Seaside.Framed(canvas, body, () =>
        {
            Seaside.Sky(canvas, body, 190, Seaside.Noon);
            Seaside.Cloud(canvas, 110, 70, .8f);
            Seaside.Sea(canvas, body, 190);
            Seaside.Sand(canvas, body, 280);
            canvas.Part(120, 186, 84, boat => Emoji.Draw(boat, "sailboat"));
            canvas.Part(70, 292, 56, crab => Emoji.Draw(crab, "crab"));
            canvas.At(670, 0, () => Hut(canvas));
        })),
        new("swimmer", 320, 260, (canvas, _) =>
        {
            var ring = Shapes.Around(140, 176, 220, 84);
            // Angles run clockwise from the right, so 180 gives the upper, far half and 0 the
            // lower, near one. Both need the same box, or the halves would not meet.
            Ring(canvas, ring, 180);
            canvas.Part(140, 118, 190, Balls.Face, turn: -6);
            Ring(canvas, ring, 0);
            canvas.Part(258, 70, 104, letter => Emoji.Draw(letter, "love-letter"), turn: 16);
        }),
    ];

    /// <summary>The far or the near half.</summary>
    static void Ring(SKCanvas canvas, SKRect ring, float from)
    {
        canvas.DrawArc(ring, from, 180, false, Band(Coral.Dark, 54));
        // Five bands of 36 degrees fill the half; the extra .5 closes hairline gaps between them.
        // Widths 54 and 44 leave a dark edge of 5 on each side.
        for (int i = 0; i < 5; i++) canvas.DrawArc(ring, from + i * 36, 36.5f, false, Band(i % 2 == 0 ? Coral.Base : White, 44));

        // Without IsStroke the arc would be filled as an area instead of drawn as a band.
        static SKPaint Band(SKColor colour, float width) =>
            new() { IsAntialias = true, IsStroke = true, StrokeWidth = width, Color = colour };
    }

    static void Hut(SKCanvas canvas)
    {
        Seaside.Shadow(canvas, 0, 304, 190);
        // Box takes the left edge, so -66 and 46 with a width of 20 put the posts evenly around x
        // 0. Walls and floor come later and cover their tops at y 200.
        foreach (int x in new[] { -66, 46 }) Seaside.Post(canvas, Shapes.Box(x, 200, 20, 104));
        Slab.Draw(canvas, Shapes.Box(-72, 100, 144, 104), 12, Sun, 6, 4);
        Slab.Draw(canvas, Shapes.Box(-94, 196, 188, 20), 8, Seaside.Wood, 4, 4);
        canvas.Part(0, 152, 72, buoy => Emoji.Draw(buoy, "ring-buoy"));
        // The roof starts at y 102, 2 below the top of the walls, and is painted last to close the
        // joint.
        using var roof = Shapes.Polygon(new(-92, 102), new(0, 42), new(92, 102));
        canvas.DrawPath(roof, Brush.Fill(Coral.Dark).Rounded(18));
        canvas.DrawPath(roof, Brush.Fall(42, 102, Coral.Light, Coral.Base).Rounded(10));
    }
}
