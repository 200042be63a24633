/*
 * Builds a buggy from separate parts: Body draws the car without wheels, Wheel draws one wheel
 * around a given middle, and Racer joins them with a shadow and a driver. Racer holds the order
 * and the offsets that make the parts fit.
 */
using Art.Look;
using Art.Scenery;
using SkiaSharp;
using static Art.Look.Palette;
using static Art.Look.Pen;

namespace Art.Features;

/// <summary>The buggies and their drivers.</summary>
sealed partial class PowerPlay
{
    /// <summary>A whole buggy with its driver, standing on the point.</summary>
    static void Racer(SKCanvas canvas, float x, float y, float scale, Tone paint, string face) => canvas.At(x, y, () =>
    {
        Seaside.Shadow(canvas, 0, -2, 230);
        // The shift puts the car's middle, 130 of 260, on x and the wheels on the ground: 138 + 37
        // - 176 = -1. It is applied inside the scale, so the fit holds at other sizes too.
        canvas.At(-130, -176, () =>
        {
            // The driver comes first so that the hull hides the lower part of the face; the wheels
            // come last, over the hull's lower edge.
            canvas.Stamp(face, 112, 36, 104);
            Body(canvas, paint);
            Wheel(canvas, 62, 138);
            Wheel(canvas, 200, 138);
        });
    }, scale: scale);

    /// <summary>260 by 150, facing right; the wheels go at 62 and 200.</summary>
    static void Body(SKCanvas canvas, Tone paint)
    {
        using var screen = Svg("M168 78 L160 40 Q186 44 200 78 Z");
        using var wing = Svg("M8 38 L52 44 L50 56 L38 55 L44 76 L28 76 L24 53 L8 51 Z");
        using var hull = Svg(
            "M14 112 Q10 70 44 68 L66 66 Q74 88 96 88 L140 88 Q158 88 164 72 Q226 72 246 98 Q256 116 246 132 Q242 140 228 140 "
            + "L32 140 Q14 140 14 112 Z");
        // Screen and wing go before the hull, which covers their feet. Within a part the outline
        // goes first and the fill hides its inner half.
        canvas.DrawPath(screen, Brush.Line(Blue.Dark, 8));
        canvas.DrawPath(screen, Brush.Fall(40, 78, White, Blue.Light));
        canvas.DrawPath(wing, Brush.Line(Sun.Dark, 8));
        canvas.DrawPath(wing, Brush.Fall(38, 76, Sun.Light, Sun.Deep));
        canvas.DrawPath(hull, Brush.Line(paint.Dark, 10));
        canvas.DrawPath(hull, Brush.Fall(66, 140, paint.Light, paint.Base, paint.Base, paint.Deep));
        canvas.DrawLine(18, 104, 244, 104, Brush.Line(White.WithAlpha(220), 8));
        canvas.DrawLine(176, 82, 212, 87, Brush.Line(White.WithAlpha(190), 5));
        canvas.DrawCircle(131, 113, 20, Brush.Fill(White));
        using var star = Shapes.Star(131, 114, 15, 7);
        canvas.DrawPath(star, Brush.Fill(paint.Deep));
        canvas.DrawCircle(242, 102, 13, Brush.Fill(Sun.Dark));
        canvas.DrawCircle(242, 102, 9.5f, Brush.Radial(240, 99, 12, [White, Sun.Light]));
    }

    static void Wheel(SKCanvas canvas, float x, float y)
    {
        canvas.DrawCircle(x, y, 37, Brush.Fill(Ink));
        canvas.DrawCircle(x, y, 30, Brush.Line(TrackFoot, 5));
        canvas.DrawCircle(x, y, 21, Brush.Radial(x, y, 21, [Sun.Light, Sun.Light, Sun.Base]));
        for (int bolt = 0; bolt < 5; bolt++)
        {
            // Bolts sit 72 degrees apart on a circle of 13; 13 + 3.6 stays inside the hub's 21.
            var (sin, cos) = MathF.SinCos(bolt * MathF.Tau / 5);
            canvas.DrawCircle(x + 13 * cos, y + 13 * sin, 3.6f, Brush.Fill(Sun.Dark));
        }

        canvas.DrawCircle(x, y, 6, Brush.Fill(White));
    }
}
