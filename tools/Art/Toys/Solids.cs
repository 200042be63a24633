using Art.Look;
using SkiaSharp;

namespace Art.Toys;

/// <summary>Blocks and tubes as soft matte toys: light from the upper left, a lighter top, a deeper foot.</summary>
static class Solids
{
    public static void Block(SKCanvas canvas, SKRect box, Tone tone, float radius, float top = .17f)
    {
        canvas.Round(box.Grow(2), radius + 2, Brush.Fill(tone.Dark.WithAlpha(190)));
        canvas.Round(box, radius, Brush.Fill(Palette.Mix(tone.Light, Palette.White, .35f)));

        var front = box;
        front.Top += MathF.Min(box.Width, box.Height) * top;
        canvas.Round(front, radius, Brush.Slope(new(front.Left, front.Top), new(front.Right, front.Bottom),
            [Palette.Mix(tone.Light, tone.Base, .55f), tone.Base, Palette.Mix(tone.Base, tone.Deep, .65f)]));
        canvas.Within(front, radius, () => canvas.DrawRect(front,
            Brush.Fall(front.Bottom - front.Height * .3f, front.Bottom, tone.Deep.WithAlpha(0), tone.Deep.WithAlpha(170))));
        var edge = Brush.Line(Palette.White.WithAlpha(120), 2.5f);
        canvas.DrawLine(front.Left + radius, front.Top + 3, front.Right - radius, front.Top + 3, edge);
    }

    /// <summary>A standing cylinder seen from slightly above.</summary>
    public static void Tube(SKCanvas canvas, SKRect box, Tone tone, float bulge = 0)
    {
        float oval = Oval(box);
        using var side = Side(box, oval, bulge);
        canvas.DrawPath(side, Brush.Line(tone.Dark.WithAlpha(190), 4));
        canvas.DrawPath(side, Shade(box.Left - bulge, box.Right + bulge, tone));
        canvas.DrawOval(box.MidX, box.Top + oval, box.Width / 2, oval,
            Brush.Fall(box.Top, box.Top + oval * 2, Palette.Mix(tone.Light, Palette.White, .45f), tone.Light));
    }

    /// <summary>A strip around a cylinder, from one height to another.</summary>
    public static void Band(SKCanvas canvas, SKRect tube, float top, float height, Tone tone)
    {
        float oval = Oval(tube);
        using var band = new SKPathBuilder();
        band.MoveTo(tube.Left, top);
        band.ArcTo(new(tube.Left, top - oval, tube.Right, top + oval), 180, -180, false);
        band.LineTo(tube.Right, top + height);
        band.ArcTo(new(tube.Left, top + height - oval, tube.Right, top + height + oval), 0, 180, false);
        band.Close();
        canvas.DrawPath(band.Detach(), Shade(tube.Left, tube.Right, tone));
    }

    /// <summary>Light on something round: brightest a quarter from the left.</summary>
    public static SKPaint Shade(float left, float right, Tone tone) => Brush.Slope(new(left, 0), new(right, 0),
        [Palette.Mix(tone.Base, tone.Deep, .4f), tone.Light, tone.Base, tone.Deep], [0, .24f, .6f, 1]);

    /// <summary>Half the height of a cylinder's end as it is seen.</summary>
    public static float Oval(SKRect tube) => tube.Width * .13f;

    public static SKPath Side(SKRect box, float oval, float bulge)
    {
        float top = box.Top + oval, foot = box.Bottom - oval, third = (foot - top) * .3f;
        using var side = new SKPathBuilder();
        side.MoveTo(box.Left, top);
        side.CubicTo(box.Left - bulge, top + third, box.Left - bulge, foot - third, box.Left, foot);
        side.ArcTo(new(box.Left, foot - oval, box.Right, foot + oval), 180, -180, false);
        side.CubicTo(box.Right + bulge, foot - third, box.Right + bulge, top + third, box.Right, top);
        side.ArcTo(new(box.Left, top - oval, box.Right, top + oval), 0, -180, false);
        side.Close();
        return side.Detach();
    }
}
