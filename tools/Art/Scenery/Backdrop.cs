using Art.Atlas;
using Art.Look;
using SkiaSharp;

namespace Art.Scenery;

/// <summary>
/// The frame of the menu's backdrops, in pixels of the design with x counted from the middle. A tall window shows x from -540
/// to 540; the table stands right of the middle from y 700 down, so a place's landmark goes above it and to its left.
/// </summary>
static class Backdrop
{
    public static readonly SKRect View = new(-1728, 0, 1728, 1920);

    /// <param name="resolution">Texture pixels for each pixel of the design; scenery is soft and needs few.</param>
    public static Picture Whole(string name, float resolution, Action<SKCanvas> paint) =>
        new(name, View.Width * resolution, View.Height * resolution,
            (canvas, body) => canvas.At(body.MidX, 0, () => paint(canvas), scale: resolution));

    public static SKRect Band(float top, float foot) => new(View.Left, top, View.Right, foot);

    public static void Sky(this SKCanvas canvas, float horizon, params uint[] topToFoot) =>
        canvas.DrawRect(Band(0, View.Bottom), Brush.Fall(0, horizon, [.. topToFoot.Select(colour => Palette.Rgb(colour))]));

    /// <summary>
    /// Draws at random places in an area, from far to near; the callback gets the depth, 0 at the top and 1 at the bottom.
    /// </summary>
    public static void Scatter(this SKCanvas canvas, SKRect area, int count, int seed, Action<float, Random> draw)
    {
        var random = new Random(seed);
        for (int i = 0; i < count; i++)
        {
            float near = (i + random.NextSingle()) / count;
            canvas.At(area.Left + random.NextSingle() * area.Width, area.Top + near * area.Height, () => draw(near, random));
        }
    }

    /// <summary>Draws everything in a tint, as under a coloured light.</summary>
    public static void Tinted(this SKCanvas canvas, SKColor tint, Action draw) =>
        Filtered(canvas, tint, SKBlendMode.Modulate, draw);

    /// <summary>Draws everything behind haze, as thick as the colour is opaque.</summary>
    public static void Hazy(this SKCanvas canvas, SKColor haze, Action draw) => Filtered(canvas, haze, SKBlendMode.SrcATop, draw);

    static void Filtered(SKCanvas canvas, SKColor colour, SKBlendMode mode, Action draw)
    {
        canvas.SaveLayer(new SKPaint { ColorFilter = SKColorFilter.CreateBlendMode(colour, mode) });
        draw();
        canvas.Restore();
    }
}
