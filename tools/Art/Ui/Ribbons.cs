using Art.Atlas;
using Art.Look;
using SkiaSharp;

namespace Art.Ui;

/// <summary>Title ribbons. The tails are folded behind and lie beyond the body.</summary>
static class Ribbons
{
    const float Radius = 20;

    public static IEnumerable<Picture> All() => Palette.Bright.Select(static tone => Of($"ribbon-{tone.Name}", tone));

    public static Picture Of(string name, Tone tone) =>
        new(name, 368, 132, (canvas, body) => Draw(canvas, body, tone)) { Slice = new Slice(64, 60, 64, 60) };

    static void Draw(SKCanvas canvas, SKRect body, Tone tone)
    {
        Tail(canvas, body, tone, body.Left, -1);
        Tail(canvas, body, tone, body.Right, 1);

        canvas.Round(body.Lower(9), Radius, Brush.Soft(Palette.Ink.WithAlpha(110), 8));
        canvas.Round(body.Grow(5.5f), Radius + 5, Brush.Fill(tone.Dark));
        canvas.Round(body, Radius, Brush.Fall(body, tone.Light, tone.Base, Palette.Mix(tone.Base, tone.Deep, .45f)));
        canvas.DrawLine(body.Left + 22, body.Top + 9, body.Right - 22, body.Top + 9, Brush.Line(Palette.White.WithAlpha(140), 4));
        canvas.DrawLine(
            body.Left + 22, body.Bottom - 9, body.Right - 22, body.Bottom - 9, Brush.Line(tone.Dark.WithAlpha(60), 4));
    }

    static void Tail(SKCanvas canvas, SKRect body, Tone tone, float edge, int side)
    {
        float height = body.Height, length = height * .82f;
        float top = body.Top + height * .24f, foot = body.Top + height * 1.2f;
        float inner = edge - side * length * .5f, outer = edge + side * length * .62f, notch = edge + side * length * .3f;
        using var tail = Shapes.Polygon(
            new(inner, top), new(outer, top), new(notch, (top + foot) / 2), new(outer, foot), new(inner, foot));
        using var fold = Shapes.Polygon(new(edge, body.Bottom), new(inner, body.Bottom), new(inner, foot));

        canvas.At(0, 9, () => canvas.DrawPath(tail, Brush.Soft(Palette.Ink.WithAlpha(90), 8)));
        canvas.DrawPath(tail, Brush.Line(tone.Dark, 11));
        canvas.DrawPath(tail, Brush.Fall(top, foot, tone.Base, tone.Deep));
        canvas.DrawPath(fold, Brush.Fill(tone.Dark));
    }
}
