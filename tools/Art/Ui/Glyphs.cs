using Art.Atlas;
using Art.Look;
using SkiaSharp;
using static Art.Look.Pen;

namespace Art.Ui;

/// <summary>White signs with an outline in their tone, drawn around the origin of a button 100 across.</summary>
static class Glyphs
{
    public static void Cross(SKCanvas canvas, Tone tone) => Sign(canvas, tone, 13, "M-17 -17 L17 17 M17 -17 L-17 17");

    public static void Plus(SKCanvas canvas, Tone tone) => Sign(canvas, tone, 15, "M-20 0 L20 0 M0 -20 L0 20");

    public static void Tick(SKCanvas canvas, Tone tone) => Sign(canvas, tone, 14, "M-22 1 L-6 17 L22 -16");

    /// <summary>The same signs alone, white, for any button and any tint.</summary>
    public static IEnumerable<Picture> All()
    {
        yield return Plain("sign-cross", "M-28 -28 L28 28 M28 -28 L-28 28");
        yield return Plain("sign-plus", "M-32 0 L32 0 M0 -32 L0 32");
        yield return Plain("sign-right", "M-14 -30 L16 0 L-14 30");
        yield return Plain("sign-up", "M-30 14 L0 -16 L30 14");
        yield return Plain("sign-down", "M-30 -14 L0 16 L30 -14");
        yield return Plain("sign-play", "M-16 -24 L22 0 L-16 24 Z", filled: true);
        yield return Plain("sign-info", "M0 -8 L0 28 M0 -31 L0 -30");
        yield return Plain("sign-alert", "M0 -32 L0 6 M0 29 L0 30");
    }

    static void Sign(SKCanvas canvas, Tone tone, float width, string path)
    {
        using var line = Svg(path);
        canvas.DrawPath(line, Brush.Line(tone.Dark, width + 9));
        canvas.DrawPath(line, Brush.Line(Palette.White, width));
    }

    static Picture Plain(string name, string path, bool filled = false) => new(name, 84, 84, (canvas, body) =>
    {
        using var line = Svg(path);
        var white = Brush.Line(Palette.White, 17);
        if (filled) white.Rounded(17);
        canvas.At(body.MidX, body.MidY, () => canvas.DrawPath(line, white));
    });
}
