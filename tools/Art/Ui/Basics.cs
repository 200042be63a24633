using Art.Atlas;
using Art.Look;
using SkiaSharp;
using static Art.Look.Pen;

namespace Art.Ui;

/// <summary>Plain shapes, mostly white: a tint makes them serve anywhere.</summary>
static class Basics
{
    public static IEnumerable<Picture> All()
    {
        yield return new Picture("white", 8, 8, (canvas, body) => canvas.DrawRect(body, Brush.Fill(Palette.White)));
        yield return new Picture("circle", 128, 128, (canvas, body) => canvas.DrawCircle(64, 64, 64, Brush.Fill(Palette.White)));
        yield return new Picture(
            "ring", 128, 128, (canvas, body) => canvas.DrawCircle(64, 64, 58, Brush.Line(Palette.White, 12)));
        yield return Rounded("rounded", 32);
        yield return Rounded("rounded-small", 14);
        yield return new Picture("outline", 120, 120, (canvas, body) =>
            canvas.Round(body.Grow(-3), 29, Brush.Line(Palette.White, 6)))
        { Slice = Slice.Even(36) };
        yield return new Picture("fade", 8, 128, (canvas, body) =>
            canvas.DrawRect(body, Brush.Fall(body, Palette.White, Palette.White.WithAlpha(0))))
        { Slice = new Slice(2, 0, 2, 0) { Rows = 128 } };

        yield return new Picture("glow", 256, 256, Glow);
        yield return new Picture("rays", 400, 400, (canvas, body) => Rays(canvas, body, 14));
        yield return new Picture("shadow-oval", 200, 60, (canvas, body) =>
            canvas.DrawOval(100, 30, 82, 14, Brush.Soft(Palette.Ink.WithAlpha(110), 8)));
        yield return new Picture("bubble-tail", 48, 36, BubbleTail);

        yield return Field("field", Palette.SheetLine);
        yield return Field("field-active", Palette.Blue.Base);
        yield return new Picture("aim-target", 88, 88, AimTarget);
    }

    static Picture Rounded(string name, float radius) => new(name, radius * 3, radius * 3, (canvas, body) =>
        canvas.Round(body, radius, Brush.Fill(Palette.White)))
    { Slice = Slice.Even(radius + 1) };

    static void Glow(SKCanvas canvas, SKRect body)
    {
        SKColor[] light = [Palette.White, Palette.White.WithAlpha(150), Palette.White.WithAlpha(45), Palette.White.WithAlpha(0)];
        canvas.DrawCircle(128, 128, 128, Brush.Radial(128, 128, 128, light, [0, .3f, .65f, 1]));
    }

    /// <summary>Light that bursts from behind a prize.</summary>
    public static void Rays(SKCanvas canvas, SKRect body, int count)
    {
        float x = body.MidX, y = body.MidY;
        float step = 360f / count;
        var light = Brush.Radial(x, y, body.Width / 2, [Palette.White, Palette.White.WithAlpha(120), Palette.White.WithAlpha(0)]);
        for (int i = 0; i < count; i++)
        {
            using var ray = new SKPathBuilder();
            ray.MoveTo(x, y);
            ray.ArcTo(body, i * step, step / 2, false);
            ray.Close();
            canvas.DrawPath(ray.Detach(), light);
        }
    }

    static void BubbleTail(SKCanvas canvas, SKRect body)
    {
        using var tail = Svg("M2 0 Q16 8 24 33 Q32 8 46 0 Z");
        canvas.DrawPath(tail, Brush.Line(Palette.Ink, 10));
        canvas.DrawRect(Shapes.Box(-10, -12, 70, 12), new SKPaint { BlendMode = SKBlendMode.Clear });
        canvas.DrawPath(tail, Brush.Fill(Palette.Rgb(0xEAF3FF)));
    }

    static Picture Field(string name, SKColor line) => new(name, 400, 96, (canvas, body) =>
    {
        Popups.Well(canvas, body, 28, Palette.White);
        canvas.Round(body.Grow(-2), 26, Brush.Line(line, 4));
    })
    { Slice = Slice.Even(34) };

    static void AimTarget(SKCanvas canvas, SKRect body)
    {
        canvas.DrawCircle(44, 44, 36, Brush.Line(Palette.Ink.WithAlpha(130), 15));
        canvas.DrawCircle(44, 44, 36, Brush.Line(Palette.White, 8));
        canvas.DrawCircle(44, 44, 9, Brush.Fill(Palette.Coral.Base));
    }
}
