using Art.Look;
using Art.Scenery;
using SkiaSharp;
using static Art.Look.Palette;
using static Art.Look.Pen;
using static Art.Scenery.Outlines;

namespace Art.Features;

/// <summary>The cups, which gain an ornament with each tier, and the shell on them.</summary>
sealed partial class BrumoLeague
{
    static readonly Tone s_plinth = new("plinth", 0x5F6CC0, 0x3B448F, 0x2A3070, 0x1B2050);

    /// <summary>240 across, around the origin.</summary>
    static void Cup(SKCanvas canvas, Tone tone, int tier)
    {
        var trim = tier >= 3 ? Sun : tone;
        BothSides(canvas, () =>
        {
            if (tier >= 5) Wing(canvas, tier == 7 ? Sun : Plaster);
            else if (tier >= 2) Laurel(canvas, tier == 2 ? Green : Sun, tier + 2);
            if (tier < 5) canvas.Rod(tier == 0 ? "M52-52C92-62 90-8 40 4" : "M54-54C70-84 104-66 92-36C84-12 60-2 36 10", 10, trim);
        });
        if (tier == 6) Flame(canvas);
        if (tier == 7) Crown(canvas);
        if (tier is 4 or 5) canvas.Inked(Shapes.Star(0, -88, 27, 13), Sun, rim: 6);

        canvas.Inked(Svg("M-11 24H11Q8 56 30 72H-30Q-8 56-11 24Z"), tone, rim: 7);
        canvas.Inked(Shapes.Around(0, 42, 38, 12), 6, trim, rim: 6);
        canvas.Inked(Shapes.Around(0, 94, 100, 36), 8, s_plinth, rim: 7);
        canvas.Inked(Shapes.Around(0, 75, 82, 12), 6, trim, rim: 6);
        canvas.Round(Shapes.Around(0, 97, 58, 16), 5, Brush.Fall(89, 105, trim.Light, trim.Base));

        canvas.Inked(Svg("M-60-62H60C62 0 36 34 0 34C-36 34-62 0-60-62Z"), tone, () =>
        {
            canvas.DrawPath(Svg("M40-62C44-10 26 22-10 36H70V-62Z"), Brush.Fill(tone.Deep.WithAlpha(110)));
            canvas.DrawRect(new SKRect(-70, -62, 70, -49), Brush.Fill(tone.Deep.WithAlpha(120)));
            canvas.DrawPath(Svg("M-46-40Q-45-14-34 2"), Brush.Line(White.WithAlpha(210), 7));
        }, rim: 7);
        canvas.Inked(Shapes.Around(0, -64, 136, 17), 8, trim,
            () => canvas.DrawLine(-56, -67, -10, -67, Brush.Line(White, 3)), rim: 7);
        canvas.At(0, -15, () => Shell(canvas, Plaster with { Deep = tone.Light, Dark = tone.Dark }), scale: .62f);

        foreach (var (x, y, size) in new[] { (48, -76, 15), (-38, 62, 10), (50, 14, 9) }.Take((tier + 1) / 2))
            canvas.DrawPath(Shapes.Star(x, y, size, size * .28f, points: 4), Brush.Fill(White));
    }

    static void Laurel(SKCanvas canvas, Tone tone, int leaves)
    {
        for (int i = leaves - 1; i >= 0; i--)
        {
            var (sin, cos) = MathF.SinCos(float.DegreesToRadians(22 + i * 14));
            canvas.At(92 * sin, 96 * cos - 8,
                () => canvas.Inked(Svg("M0 0Q16-16 38 0Q16 14 0 0Z"), tone, rim: 5), turn: -22 - i * 12);
        }
    }

    static void Wing(SKCanvas canvas, Tone tone)
    {
        foreach (var (y, turn, scale) in new[] { (6, 8, .8f), (-8, -12, .98f), (-22, -32, 1.14f), (-34, -52, 1.14f) })
            canvas.At(40, y, () => canvas.Inked(Svg("M0-11Q44-20 72-4Q52 18 0 11Z"), tone, rim: 6), turn, scale);
    }

    static void Flame(SKCanvas canvas)
    {
        using var flame = Svg("M-40-62Q-52-86-30-102Q-28-90-18-88Q-20-108 4-118Q2-102 18-94Q26-96 28-106Q52-86 40-62Z");
        canvas.Inked(flame, Sun with { Light = Coral.Base, Base = Sun.Base, Dark = Coral.Dark },
            () => canvas.DrawPath(Svg("M-18-62Q-22-80 0-96Q22-80 18-62Z"), Brush.Fill(Sun.Light)), rim: 6);
    }

    static void Crown(SKCanvas canvas)
    {
        canvas.Inked(Figure(-38, -66, -46, -102, -20, -86, 0, -108, 20, -86, 46, -102, 38, -66), Sun, rim: 6);
        foreach (var (x, y) in new[] { (-46, -103), (0, -109), (46, -103) }) canvas.Puffs(Mint, (x, y, 5));
    }

    /// <summary>A scallop, 100 across around the origin.</summary>
    static void Shell(SKCanvas canvas, Tone tone)
    {
        canvas.Inked(Svg("M-22 26H22L18 43H-18Z"), tone, rim: 7);
        canvas.Inked(Svg("M0 38L-40 8Q-54-8-38-20Q-36-40-16-36Q0-52 16-36Q36-40 38-20Q54-8 40 8Z"), tone, () =>
        {
            foreach (var (x, y) in new[] { (-38, -20), (-16, -36), (16, -36), (38, -20) })
                canvas.DrawLine(x * .15f, 30, x, y, Brush.Line(tone.Dark.WithAlpha(120), 3.5f));
            canvas.DrawPath(Svg("M-29-22Q-27-29-21-28M-7-33Q0-38 6-34"), Brush.Line(White.WithAlpha(230), 4));
        }, rim: 7);
    }
}
