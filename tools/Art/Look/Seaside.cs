/*
 * Paints a beach in layers, from sky and sea to sand and the furniture on it. Framed draws the
 * border and clips the scene, which cuts off the sand and waves that run past the body. The layers
 * share no state: body, horizon and shore come from the caller, and later calls paint over earlier
 * ones.
 */
using SkiaSharp;

namespace Art.Look;

/// <summary>The beach as a small picture at the head of a popup, and the things that stand about in it.</summary>
static class Seaside
{
    const float Radius = 40;

    public static readonly Tone Wood = new("wood", 0xFFD79A, 0xE79C50, 0xB0642A, 0x5E2F10);
    /// <summary>
    /// The skies list their colours from the top down to the horizon, as Sky hands them to Fall.
    /// </summary>
    public static readonly SKColor[] Noon = [Palette.Rgb(0x3FAEF5), Palette.Rgb(0x8FDCFF), Palette.Rgb(0xE2F8FF)];
    public static readonly SKColor[] Evening = [Palette.Rgb(0x8E7BE8), Palette.Rgb(0xFF9FB4), Palette.Rgb(0xFFE2A0)];
    public static readonly SKColor[] Dawn = [Palette.Rgb(0x7FD0FF), Palette.Rgb(0xD9E6FF), Palette.Rgb(0xFFE3EE)];

    /// <summary>Draws a scene within rounded corners and a white rim.</summary>
    public static void Framed(SKCanvas canvas, SKRect body, Action scene)
    {
        canvas.Round(body.Grow(3), Radius + 3, Brush.Fill(Palette.SheetLine));
        canvas.Round(body, Radius, Brush.Fill(Palette.White));
        // The clip lies 6 units inside the body and the radius shrinks by the same 6, so the white
        // rim stays equally wide round the corners.
        canvas.Within(body.Grow(-6), Radius - 6, scene);
    }

    /// <summary>
    /// Below the horizon the gradient clamps to its last colour, so the sky can fill the whole body
    /// and be covered by the sea afterwards.
    /// </summary>
    public static void Sky(SKCanvas canvas, SKRect body, float horizon, SKColor[] colours) =>
        canvas.DrawRect(body, Brush.Fall(body.Top, horizon, colours));

    public static void Sun(SKCanvas canvas, float x, float y, float radius)
    {
        var glow = Palette.Rgb(0xFFF6C4);
        canvas.DrawCircle(x, y, radius * 3, Brush.Radial(x, y, radius * 3, [glow, glow.WithAlpha(0)]));
        canvas.DrawCircle(x, y, radius, Brush.Fall(y - radius, y + radius, Palette.White, Palette.Sun.Light));
    }

    public static void Cloud(SKCanvas canvas, float x, float y, float scale) => canvas.At(x, y, () =>
    {
        var paint = Brush.Fall(-44, 22, Palette.White, Palette.White, Palette.Rgb(0xDDEBFF));
        canvas.Round(new(-70, -8, 70, 22), 15, paint);
        canvas.DrawCircle(-34, -6, 22, paint);
        canvas.DrawCircle(0, -14, 32, paint);
        canvas.DrawCircle(36, -4, 22, paint);
    }, scale: scale);

    public static void Clouds(SKCanvas canvas, params (float X, float Y, float Scale)[] clouds)
    {
        foreach (var (x, y, scale) in clouds) Cloud(canvas, x, y, scale);
    }

    public static void Sea(SKCanvas canvas, SKRect body, float horizon)
    {
        canvas.DrawRect(
            new(body.Left, horizon, body.Right, body.Bottom),
            Brush.Fall(horizon, horizon + 130, Palette.Rgb(0x2A9DF0), Palette.Rgb(0x55D6E8)));
        // The fixed seed gives the same waves in each run.
        var random = new Random(7);
        for (int i = 0; i < 26; i++)
        {
            float x = body.Width * random.NextSingle(), depth = random.NextSingle();
            float y = float.Lerp(horizon + 12, body.Bottom, depth);
            // Waves grow towards the viewer: at depth 0 one is 22 long and 3 thick, at depth 1 it
            // is 72 long and 6 thick.
            canvas.DrawLine(x, y, x + 22 + 50 * depth, y, Brush.Line(Palette.White.WithAlpha(110), 3 + 3 * depth));
        }
    }

    /// <summary>Sand from a wavy line of foam down.</summary>
    public static void Sand(SKCanvas canvas, SKRect body, float shore)
    {
        using var beach = Below(body, shore, 9);
        // Of the 18 units of foam the sand covers the lower half, which leaves about 9 above the
        // shore.
        canvas.DrawPath(beach, Brush.Line(Palette.White.WithAlpha(220), 18));
        canvas.DrawPath(
            beach, Brush.Fall(shore, body.Bottom, Palette.Rgb(0xFFEDB8), Palette.Rgb(0xFFD98A), Palette.Rgb(0xF8C26C)));
        var random = new Random(3);
        for (int i = 0; i < 40; i++)
        {
            float x = body.Width * random.NextSingle(), y = float.Lerp(shore + 24, body.Bottom, random.NextSingle());
            canvas.DrawOval(x, y, 4, 2, Brush.Fill(Palette.Rgb(0xD99A4A, 90)));
        }
    }

    public static void Shadow(SKCanvas canvas, float x, float y, float width) =>
        canvas.DrawOval(x, y, width / 2, width / 10, Brush.Soft(Palette.Rgb(0x8A4306, 80), 5));

    /// <summary>A small wooden table; y is its top.</summary>
    public static void Table(SKCanvas canvas, float x, float y, float width, float height)
    {
        Shadow(canvas, x, y + height, width * 1.1f);
        // The posts start 8 below the table's top and are drawn first, so the slab, 22 high, hides
        // their upper ends.
        foreach (int side in new[] { -1, 1 }) Post(canvas, Shapes.Box(x + side * width * .34f - 9, y + 8, 18, height - 8));
        Slab.Draw(canvas, Shapes.Box(x - width / 2, y, width, 22), 9, Wood, 7, 3, shadow: false);
    }

    public static void Post(SKCanvas canvas, SKRect post)
    {
        canvas.Round(post.Grow(3), 9, Brush.Fill(Wood.Dark));
        canvas.Round(post, 6, Brush.Slope(new(post.Left, 0), new(post.Right, 0), [Wood.Light, Wood.Base, Wood.Deep]));
    }

    /// <summary>
    /// Traces the shore in steps of 6 along a sine that rises and falls by swell around y, and
    /// closes the shape below. It reaches 20 past the body at the sides and foot, so the foam
    /// stroked along those edges falls outside the body.
    /// </summary>
    static SKPath Below(SKRect body, float y, float swell)
    {
        var path = new SKPathBuilder();
        path.MoveTo(body.Left - 20, body.Bottom + 20);
        for (float x = body.Left - 20; x <= body.Right + 20; x += 6) path.LineTo(x, y + swell * MathF.Sin(x / 75 + 1));
        path.LineTo(body.Right + 20, body.Bottom + 20);
        path.Close();
        return path.Detach();
    }
}
