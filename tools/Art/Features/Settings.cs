using Art.Atlas;
using Art.Icons;
using Art.Look;
using SkiaSharp;
using static Art.Look.Palette;

namespace Art.Features;

/// <summary>The white signs on the switches of the settings, the pictures of their buttons, and their postcards.</summary>
sealed partial class Settings : FeatureArt
{
    const float Stroke = 8;

    protected override IEnumerable<Picture> Sprites() =>
    [
        Sign("sound", Sound),
        Sign("music", Music),
        Sign("vibration", Vibration),
        new("slash", 100, 100, (canvas, _) =>
        {
            canvas.DrawLine(6, 94, 94, 6, Brush.Line(Coral.Dark, 17));
            canvas.DrawLine(6, 94, 94, 6, Brush.Line(Coral.Base, 10));
        }) { Scale = 2 },
        new("bandstand", 804, 510, Bandstand),
        new("listener", 160, 144, (canvas, _) => Listener(canvas)),
        new("notice-board", 804, 400, NoticeBoard),
        .. Emoji.All(1, "ring-buoy", "scroll", "cloud", "door"),
    ];

    /// <summary>Drawn twice: thick and dark as a rim, then white.</summary>
    static Picture Sign(string name, Action<SKCanvas, SKPaint, SKPaint> draw) => new(name, 100, 100, (canvas, _) =>
    {
        var rim = Mix(Green.Dark, Ink, .4f);
        foreach (int drop in new[] { 4, 0 })
            canvas.At(0, drop, () => draw(canvas, Brush.Line(rim, Stroke), Brush.Line(rim, Stroke * 2)));
        draw(canvas, Brush.Fill(White), Brush.Line(White, Stroke));
    })
    { Scale = 2 };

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
        canvas.DrawLine(36, 26, 36, 78, line);
        canvas.DrawLine(84, 16, 84, 68, line);
        canvas.DrawOval(24, 79, 16, 13, solid);
        canvas.DrawOval(72, 69, 16, 13, solid);
    }

    static void Vibration(SKCanvas canvas, SKPaint solid, SKPaint line)
    {
        canvas.Round(Shapes.Around(50, 50, 38, 76), 9, line);
        canvas.DrawCircle(50, 74, 4, solid);
        foreach (int side in new[] { -1, 1 })
        {
            canvas.DrawLine(50 + side * 34, 30, 50 + side * 34, 70, line);
            canvas.DrawLine(50 + side * 48, 41, 50 + side * 48, 59, line);
        }
    }
}
