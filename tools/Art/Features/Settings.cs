/*
 * Supplies the sprites of the settings: white signs with a dark rim, a slash, and wider beach
 * scenes. Sprites lists them by name and size; Sign wraps a drawing method such as Sound, Music or
 * Vibration and calls it several times with different paints. The scenes are painted from back to
 * front within Seaside.Framed, with Listener and Rules drawing around a moved origin. A sign
 * method therefore uses just the paints it receives, while a scene picks its own colours.
 */
using Art.Atlas;
using Art.Icons;
using Art.Look;
using Art.Scenery;
using SkiaSharp;
using static Art.Look.Palette;

namespace Art.Features;

/// <summary>The white signs on the switches of the settings, the pictures of their buttons, and their postcards.</summary>
sealed class Settings : FeatureArt
{
    /// <summary>
    /// This is the width of the white lines; Sign doubles it for the rim, so a change here alters
    /// both.
    /// </summary>
    const float Stroke = 8;

    protected override IEnumerable<Picture> Sprites() =>
    [
        Sign("sound", Sound),
        Sign("music", Music),
        Sign("vibration", Vibration),
        new("slash", 100, 100, (canvas, _) =>
        {
            // The same line twice, 17 and then 10 wide, leaves a coral-dark rim of 3.5 on either
            // side.
            canvas.DrawLine(6, 94, 94, 6, Brush.Line(Coral.Dark, 17));
            canvas.DrawLine(6, 94, 94, 6, Brush.Line(Coral.Base, 10));
        }) { Scale = 2 },
        new("bandstand", 804, 510, Bandstand),
        new("listener", 160, 144, (canvas, _) => Listener(canvas)),
        new("notice-board", 804, 400, NoticeBoard),
        .. Emoji.All(1, "ring-buoy", "scroll", "cloud"),
    ];

    /// <summary>Drawn twice: thick and dark as a rim, then white.</summary>
    static Picture Sign(string name, Action<SKCanvas, SKPaint, SKPaint> draw) => new(name, 100, 100, (canvas, _) =>
    {
        var rim = Mix(Green.Dark, Ink, .4f);
        // Two dark copies, one of them 4 lower, make the rim thicker at the bottom. Lines are 16
        // wide against 8 for the white ones, so 4 shows on each side. Filled shapes get a stroke
        // along their outline instead, whose outer 4 units stay visible once the white fill covers
        // the rest.
        foreach (int drop in new[] { 4, 0 })
            canvas.At(0, drop, () => draw(canvas, Brush.Line(rim, Stroke), Brush.Line(rim, Stroke * 2)));
        draw(canvas, Brush.Fill(White), Brush.Line(White, Stroke));
    })
    { Scale = 2 };

    /// <summary>
    /// Both waves centre on the horn's mouth at x = 50, with radii 21 and 40. Skia counts degrees
    /// clockwise from the right, so -40 with a sweep of 80 opens evenly around the horizontal.
    /// </summary>
    static void Sound(SKCanvas canvas, SKPaint solid, SKPaint line)
    {
        using var horn = Shapes.Polygon(new(6, 34), new(24, 34), new(50, 12), new(50, 88), new(24, 66), new(6, 66));
        canvas.DrawPath(horn, solid.Rounded(6));
        canvas.DrawArc(Shapes.Around(50, 50, 42, 42), -40, 80, false, line);
        canvas.DrawArc(Shapes.Around(50, 50, 80, 80), -45, 90, false, line);
    }

    static void Music(SKCanvas canvas, SKPaint solid, SKPaint line)
    {
        using var beam = Shapes.Polygon(new(32, 18), new(88, 6), new(88, 28), new(32, 40));
        canvas.DrawPath(beam, solid);
        // The stems start inside the beam, which hides their upper ends, and their right sides at
        // 40 and 88 are flush with the note heads. The right note sits 10 higher to follow the
        // slant.
        canvas.DrawLine(36, 26, 36, 78, line);
        canvas.DrawLine(84, 16, 84, 68, line);
        canvas.DrawOval(24, 79, 16, 13, solid);
        canvas.DrawOval(72, 69, 16, 13, solid);
    }

    static void Vibration(SKCanvas canvas, SKPaint solid, SKPaint line)
    {
        // The phone is a solid line and not a fill, so that the dot below stays visible inside it.
        canvas.Round(Shapes.Around(50, 50, 38, 76), 9, line);
        canvas.DrawCircle(50, 74, 4, solid);
        // The marks on both sides shrink outwards, 40 high at a distance of 34 and 18 high at 48,
        // which suggests a fading shake.
        foreach (int side in new[] { -1, 1 })
        {
            canvas.DrawLine(50 + side * 34, 30, 50 + side * 34, 70, line);
            canvas.DrawLine(50 + side * 48, 41, 50 + side * 48, 59, line);
        }
    }

    /// <summary>The switches stand on this table like toys, and its front bears their names.</summary>
    static void Bandstand(SKCanvas canvas, SKRect body) => Seaside.Framed(canvas, body, () =>
    {
        Seaside.Sky(canvas, body, 200, Seaside.Noon);
        Seaside.Cloud(canvas, 270, 56, .7f);
        Seaside.Cloud(canvas, 560, 44, .55f);
        Seaside.Sea(canvas, body, 200);
        Seaside.Sand(canvas, body, 366);
        canvas.At(-6, 400, () => BeachProps.Palm(canvas, 60), scale: .46f);
        canvas.At(812, 400, () => BeachProps.Palm(canvas, -60), scale: .44f);
        // The shadow goes down before the posts, whose feet at 476 then stand on it.
        Seaside.Shadow(canvas, body.MidX, 474, 720);
        foreach (int x in new[] { 96, 672 }) Seaside.Post(canvas, Shapes.Box(x, 300, 36, 176));
        Slab.Draw(canvas, Shapes.Box(42, 246, 720, 84), 22, Seaside.Wood, 10, 4);
        canvas.Part(226, 436, 104, radio => Emoji.Draw(radio, "radio"), turn: -5);
        canvas.Part(570, 446, 84, crab => Emoji.Draw(crab, "crab"));
        canvas.Part(612, 400, 62, maracas => Emoji.Draw(maracas, "maracas"), turn: 12);
        canvas.Part(292, 372, 46, note => Emoji.Draw(note, "musical-note"), turn: -12);
    });

    static void Listener(SKCanvas canvas) => canvas.At(80, 76, () =>
    {
        // Half a circle, from 180 over the top to 360, first 16 wide in dark and then 9 wide,
        // which leaves a rim of 3.5. The face follows and covers what reaches into it.
        foreach (var (colour, width) in new[] { (Grape.Dark, 16), (Grape.Base, 9) })
            canvas.DrawArc(Shapes.Around(0, -2, 124, 124), 180, 180, false, Brush.Line(colour, width));
        canvas.Part(0, 4, 124, Balls.Face);
        foreach (int side in new[] { -1, 1 }) Slab.Draw(canvas, Shapes.Around(side * 60, 4, 24, 52), 12, Grape, 4, 3, shadow: false);
    });

    /// <summary>The rules of the beach on a board, and a shield that guards the player's data.</summary>
    static void NoticeBoard(SKCanvas canvas, SKRect body) => Seaside.Framed(canvas, body, () =>
    {
        Seaside.Sky(canvas, body, 220, Seaside.Noon);
        Seaside.Cloud(canvas, 110, 76, .85f);
        Seaside.Cloud(canvas, 640, 54, .6f);
        Seaside.Sea(canvas, body, 220);
        Seaside.Sand(canvas, body, 296);
        canvas.At(736, 300, () => BeachProps.Lighthouse(canvas), scale: .72f);
        Seaside.Shadow(canvas, body.MidX, 362, 320);
        foreach (int x in new[] { 300, 480 }) Seaside.Post(canvas, Shapes.Box(x, 240, 24, 124));
        Slab.Draw(canvas, Shapes.Box(252, 58, 300, 224), 22, Seaside.Wood, 10, 4);
        // The sheet is 250 by 172 on a board of 300 by 224, which leaves room for the slight tilt.
        canvas.At(body.MidX, 164, () => Rules(canvas), turn: -2);
        Seaside.Shadow(canvas, 150, 372, 160);
        canvas.Part(150, 292, 176, Balls.Face, turn: 8);
        // The glass follows the ball, because it is held in front of the face.
        canvas.Part(236, 262, 104, glass => Emoji.Draw(glass, "magnifying-glass-tilted-right"));
        Seaside.Shadow(canvas, 616, 372, 130);
        canvas.Part(616, 304, 150, shield => Emoji.Draw(shield, "shield"), turn: 8);
        canvas.Part(616, 298, 66, padlock => Emoji.Draw(padlock, "locked"), turn: 8);
    });

    static void Rules(SKCanvas canvas)
    {
        var paper = Shapes.Around(0, 0, 250, 172);
        // The blurred copy lies 5 lower and comes first, so it shows as a shadow below the sheet.
        canvas.Round(paper.Lower(5), 10, Brush.Soft(Ink.WithAlpha(90), 4));
        canvas.Round(paper, 10, Brush.Fall(paper, White, SheetLow));
        canvas.DrawCircle(0, -82, 11, Brush.Fall(-93, -71, Coral.Light, Coral.Deep));
        using var tick = SKPath.ParseSvgPathData("M-100 0L-90 10L-73 -11");
        foreach (var (y, end) in new[] { (-42, 96), (4, 60), (50, 82) })
        {
            canvas.At(0, y, () => canvas.DrawPath(tick, Brush.Line(Green.Base, 9)));
            canvas.DrawLine(-48, y, end, y, Brush.Line(Grey.Base, 12));
        }
    }
}
