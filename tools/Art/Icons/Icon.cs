using Art.Atlas;
using Art.Look;
using SkiaSharp;

namespace Art.Icons;

/// <summary>Icons are drawn in a space 100 across around the origin, and may be parts of one another.</summary>
static class Icon
{
    const float Size = 192;

    public static Picture Make(string name, Action<SKCanvas> draw, int scale = 1) =>
        Picture.Centred(name, Size, Size, draw, scale: Size / 100) with { IsIcon = true, Scale = scale };

    /// <summary>Places one icon in another; it throws its own soft shadow on what lies behind.</summary>
    public static void Part(this SKCanvas canvas, float x, float y, float size, Action<SKCanvas> draw, float turn = 0)
    {
        var shadow = new SKPaint { ImageFilter = SKImageFilter.CreateDropShadow(0, 3.5f, 2.2f, 2.2f, Palette.Ink.WithAlpha(90)) };
        canvas.At(x, y, () =>
        {
            canvas.SaveLayer(shadow);
            draw(canvas);
            canvas.Restore();
        }, turn, size / 100);
    }
}
