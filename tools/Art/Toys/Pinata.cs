using Art.Look;
using SkiaSharp;
using static Art.Look.Pen;

namespace Art.Toys;

/// <summary>The piñata: seven paper points with tassels around a gold ball.</summary>
static class Pinata
{
    static readonly Tone[] s_points =
        [Palette.Pink, Palette.Sun, Palette.Mint, Palette.Grape, Palette.Blue, Palette.Coral, Palette.Green];

    public static void Draw(SKCanvas canvas)
    {
        for (int i = 0; i < s_points.Length; i++)
            canvas.At(0, 2, () => Point(canvas, s_points[i]), turn: i * 360f / s_points.Length);

        canvas.DrawCircle(0, 2, 19, Brush.Line(Palette.Rgb(0x8A4306, 200), 4));
        SKColor[] gold = [Palette.Rgb(0xFFF2A8), Palette.Rgb(0xFFC42E), Palette.Rgb(0xE98A10)];
        canvas.DrawCircle(0, 2, 19, Brush.Radial(-6, -5, 28, gold));
        using var frills = Svg("M-14 -5 q3.5 4 7 0 t7 0 t7 0 t7 0 M-17 3 q4 4 8.5 0 t8.5 0 t8.5 0 t8.5 0 "
            + "M-14 11 q3.5 4 7 0 t7 0 t7 0 t7 0");
        canvas.DrawPath(frills, Brush.Line(Palette.Rgb(0xE98A10, 190), 2));
    }

    static void Point(SKCanvas canvas, Tone tone)
    {
        for (int i = -2; i <= 2; i++) canvas.DrawLine(0, -40, i * 2.6f, -48, Brush.Line(tone.Light, 2.4f));
        using var point = Shapes.Polygon(new(-10.5f, -15), new(0, -42), new(10.5f, -15));
        canvas.DrawPath(point, Brush.Line(tone.Dark.WithAlpha(200), 3.4f));
        canvas.DrawPath(point, Brush.Slope(new(-9, 0), new(9, 0), [tone.Light, tone.Base, tone.Deep]));
        using var stripes = Svg("M-7 -21 Q0 -16 7 -21 M-4.6 -27 Q0 -23 4.6 -27 M-2.4 -33 Q0 -30 2.4 -33");
        canvas.DrawPath(stripes, Brush.Line(Palette.White.WithAlpha(150), 2));
    }
}
