using Art.Look;
using SkiaSharp;

namespace Art.Atlas;

/// <summary>
/// One drawing for an atlas. It is drawn around its body, the rectangle from (0, 0) to the size. Rims and shadows may
/// reach beyond the body; the atlas notes how far, so that a screen lays out bodies and never thinks of shadows.
/// </summary>
sealed record Picture(string Name, float Width, float Height, Action<SKCanvas, SKRect> Draw)
{
    /// <summary>Texture pixels for each pixel of the design.</summary>
    public int Scale { get; init; } = 1;

    /// <summary>The nine-slice borders; null if the picture only scales as a whole.</summary>
    public Slice? Slice { get; init; }

    /// <summary>
    /// An icon's body is the bounds of its painted pixels, whatever the size says, and it gets a soft drop shadow.
    /// </summary>
    public bool IsIcon { get; init; }

    public SKRect Body => new(0, 0, Width, Height);

    /// <summary>A picture of something that is drawn around the origin.</summary>
    public static Picture Centred(string name, float width, float height, Action<SKCanvas> draw, float scale = 1) =>
        new(name, width, height, (canvas, body) => canvas.At(body.MidX, body.MidY, () => draw(canvas), scale: scale));
}
