/*
 * Paints the scenes of the settings: a beach table with toys, a ball that wears headphones, and a
 * notice board. The two wide scenes work inside Seaside.Framed and are layered from sky to sea to
 * sand, then furniture, then props. NoticeBoard calls Rules for its sheet of paper, which is drawn
 * around its own middle so that it can be tilted as a whole.
 */
using Art.Icons;
using Art.Look;
using Art.Scenery;
using SkiaSharp;
using static Art.Look.Palette;

namespace Art.Features;

sealed partial class Settings
{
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
        Seaside.Shadow(canvas, body.MidX, 474, 720);
        // The posts start at 300 but the table top reaches down to 330, so it must be drawn after
        // them to hide their upper ends.
        foreach (int x in new[] { 96, 672 }) Seaside.Post(canvas, Shapes.Box(x, 300, 36, 176));
        Slab.Draw(canvas, Shapes.Box(42, 246, 720, 84), 22, Seaside.Wood, 10, 4);
        canvas.Part(226, 436, 104, radio => Emoji.Draw(radio, "radio"), turn: -5);
        canvas.Part(570, 446, 84, crab => Emoji.Draw(crab, "crab"));
        canvas.Part(612, 400, 62, maracas => Emoji.Draw(maracas, "maracas"), turn: 12);
        canvas.Part(292, 372, 46, note => Emoji.Draw(note, "musical-note"), turn: -12);
    });

    /// <summary>
    /// The origin moves to the middle of the head, so the band and the ear pads can be given as
    /// mirrored offsets.
    /// </summary>
    static void Listener(SKCanvas canvas) => canvas.At(80, 76, () =>
    {
        foreach (var (colour, width) in new[] { (Grape.Dark, 16), (Grape.Base, 9) })
            canvas.DrawArc(Shapes.Around(0, -2, 124, 124), 180, 180, false, Brush.Line(colour, width));
        canvas.Part(0, 4, 124, Balls.Face);
        // The pads come last because they cover the ends of the band, at 62 to either side.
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
        // The posts centre on 312 and 492, evenly around the board's middle at 402, and their tops
        // from 240 vanish behind the board.
        foreach (int x in new[] { 300, 480 }) Seaside.Post(canvas, Shapes.Box(x, 240, 24, 124));
        Slab.Draw(canvas, Shapes.Box(252, 58, 300, 224), 22, Seaside.Wood, 10, 4);
        canvas.At(body.MidX, 164, () => Rules(canvas), turn: -2);
        Seaside.Shadow(canvas, 150, 372, 160);
        canvas.Part(150, 292, 176, Balls.Face, turn: 8);
        canvas.Part(236, 262, 104, glass => Emoji.Draw(glass, "magnifying-glass-tilted-right"));
        Seaside.Shadow(canvas, 616, 372, 130);
        canvas.Part(616, 304, 150, shield => Emoji.Draw(shield, "shield"), turn: 8);
        // The padlock shares the shield's turn of 8, so it sits straight on it; change both
        // together.
        canvas.Part(616, 298, 66, padlock => Emoji.Draw(padlock, "locked"), turn: 8);
    });

    static void Rules(SKCanvas canvas)
    {
        var paper = Shapes.Around(0, 0, 250, 172);
        canvas.Round(paper.Lower(5), 10, Brush.Soft(Ink.WithAlpha(90), 4));
        canvas.Round(paper, 10, Brush.Fall(paper, White, SheetLow));
        // The pin's top is at -93 and the paper's at -86, so it sticks out 7 above the sheet.
        canvas.DrawCircle(0, -82, 11, Brush.Fall(-93, -71, Coral.Light, Coral.Deep));
        using var tick = SKPath.ParseSvgPathData("M-100 0L-90 10L-73 -11");
        // A row is its height and the right end of its line: the first runs from -48 to 96. The
        // tick is drawn around y = 0 and moved to the row.
        foreach (var (y, end) in new[] { (-42, 96), (4, 60), (50, 82) })
        {
            canvas.At(0, y, () => canvas.DrawPath(tick, Brush.Line(Green.Base, 9)));
            canvas.DrawLine(-48, y, end, y, Brush.Line(Grey.Base, 12));
        }
    }
}
