/*
 * Draws confetti and the fragments of seven materials, all through Particles.Make and so in its
 * space 100 across. Confetti is white to grey, so that a tint shows its own hue, while fragments
 * carry the colours of their material. Kind pairs a set of outlines with three colours and makes
 * one picture per outline, so materials that share a set differ only in colour.
 */
using Art.Atlas;
using Art.Look;
using SkiaSharp;
using static Art.Look.Pen;

namespace Art.Effects;

/// <summary>Confetti and the pieces that toys break into.</summary>
static class Pieces
{
    /// <summary>
    /// Shared by glass, ice and stone: an outline added here adds one picture to each of them, and
    /// a changed order changes which shape a name stands for.
    /// </summary>
    static readonly string[] s_shards =
    [
        "M-30 -38 L34 -22 L6 42 Z",
        "M-38 -14 L12 -40 L38 4 L-8 36 Z",
        "M-20 -44 L24 -30 L30 26 L-2 44 L-30 8 Z",
    ];

    static readonly string[] s_splinters =
    [
        "M-46 -6 L10 -14 L46 -2 L8 10 L-38 12 Z",
        "M-44 2 L-20 -12 L44 -8 L32 4 L42 10 L-24 14 Z",
        "M-40 -10 L36 -16 L46 -4 L20 2 L30 12 L-44 14 L-30 4 Z",
    ];

    static readonly string[] s_scraps =
    [
        "M-40 -18 Q-10 -34 18 -26 L40 -6 Q28 18 6 26 L-30 22 Z",
        "M-34 -30 L30 -24 Q44 4 22 30 L-24 24 Q-42 4 -34 -30 Z",
        "M-42 -6 Q-16 -30 26 -24 L42 8 Q8 12 -18 26 Z",
    ];

    public static IEnumerable<Picture> All() =>
    [
        Particles.Make("confetti-paper", 48, canvas => canvas.Round(Shapes.Around(0, 0, 54, 92), 12, Face())),
        Particles.Make("confetti-dot", 40, canvas => canvas.DrawCircle(0, 0, 46, Face())),
        Particles.Make("confetti-ribbon", 96, Ribbon),
        .. Kind("glass", s_shards, Palette.Rgb(0xFFFFFF, 235), Palette.Rgb(0xBFEBFF, 150), Palette.Rgb(0x8FCBE8)),
        .. Kind("ice", s_shards, Palette.Rgb(0xF2FDFF), Palette.Rgb(0x7FD6FA), Palette.Rgb(0x45AEEB)),
        .. Kind("stone", s_shards, Palette.Rgb(0xDDE1F2), Palette.Rgb(0x9AA2C2), Palette.Rgb(0x737BA0)),
        .. Kind("wood", s_splinters, Palette.Rgb(0xF8C98A), Palette.Rgb(0xCF8440), Palette.Rgb(0x8A4C20)),
        .. Kind("tin", s_scraps, Palette.Rgb(0xFFFFFF), Palette.Rgb(0xA9B5D0), Palette.Rgb(0x6C789C)),
        .. Kind("card", s_scraps, Palette.Rgb(0xFFDDA6), Palette.Rgb(0xDFA058), Palette.Rgb(0xA8682C)),
        .. Kind("paper", s_scraps, Palette.White, Palette.Rgb(0xDCE4F2), Palette.Rgb(0xB4C0DA)),
    ];

    /// <summary>
    /// Names count from 1: the first outline of glass becomes "glass-1".
    /// </summary>
    static IEnumerable<Picture> Kind(string name, string[] outlines, SKColor light, SKColor shade, SKColor edge) =>
        outlines.Select((outline, i) => Particles.Make($"{name}-{i + 1}", 64, canvas =>
        {
            // Parsed anew in each drawing, so the path is released with it and no two drawings
            // share one.
            using var piece = Svg(outline);
            // The fill covers the inner half of this line, so 3.5 of its 7 units remain as a rim.
            // Glass is translucent and lets the inner half show through.
            canvas.DrawPath(piece, Brush.Line(edge, 7));
            canvas.DrawPath(piece, Brush.Slope(new(-30, -40), new(30, 40), [light, shade]));
            // A smaller copy of the outline, moved up and left, looks like light on a bevelled
            // edge.
            canvas.At(-3, -4, () => canvas.DrawPath(piece, Brush.Line(Palette.White.WithAlpha(90), 3)), scale: .74f);
        }));

    static SKPaint Face() => Brush.Fall(-46, 46, Palette.White, Palette.Rgb(0xDADADA));

    static void Ribbon(SKCanvas canvas)
    {
        using var curl = Svg("M-40 12 C-28 -30 -14 -30 -8 0 C-2 30 12 30 18 0 C24 -30 34 -26 40 -10");
        // Light and dark take turns along the curl, so that the ribbon seems to twist.
        canvas.DrawPath(curl, Brush.Slope(new(-40, 0), new(40, 0),
            [Palette.White, Palette.Rgb(0xC8C8C8), Palette.White, Palette.Rgb(0xC8C8C8), Palette.White]).AsLine(13));
    }
}
