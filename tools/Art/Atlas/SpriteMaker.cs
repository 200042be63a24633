/*
 * Renders a picture with room around it, measures what came out and cuts it down to a sprite. Make
 * draws an icon twice, as its body is found from the pixels without the shadow; any other picture
 * has its body given and is drawn once. The outset tells how far paint reaches past the body on
 * each side. A sliced picture then goes through Squeezer, any other through Cut, and the new
 * bitmap goes to the caller inside the sprite.
 */
using Art.Look;
using SkiaSharp;

namespace Art.Atlas;

/// <summary>Turns a drawing into a trimmed sprite.</summary>
static class SpriteMaker
{
    /// <summary>Room for shadows around the body while drawing.</summary>
    const int Margin = 160;

    public static Sprite Make(Picture picture)
    {
        var canvas = picture.Body.Grow(Margin);
        var body = picture.IsIcon ? Painted(Draw(picture, canvas, shadow: false), 128) : Scaled(picture.Body, picture.Scale);
        using var drawn = Draw(picture, canvas, shadow: picture.IsIcon);
        // The union keeps the body inside the area even where its edge is left unpainted, so no
        // outset falls below zero. With the area starting at 150 and the body at 160, the left
        // outset is 10.
        var area = SKRectI.Union(Painted(drawn, 2), body);
        var outset = new Sides(body.Left - area.Left, area.Bottom - body.Bottom, area.Right - body.Right, body.Top - area.Top);

        var (pixels, border) = picture.Slice == null
            ? (Cut(drawn, area), default)
            : Squeezer.Squeeze(drawn, area, Border(picture.Slice, outset, picture.Scale), picture.Slice.Rows * picture.Scale);
        return new Sprite(picture.Name, pixels, picture.Scale, outset, border);
    }

    static SKRectI Scaled(SKRect body, int scale) =>
        SKRectI.Create(
            Margin * scale, Margin * scale, (int)MathF.Ceiling(body.Width * scale), (int)MathF.Ceiling(body.Height * scale));

    /// <summary>
    /// Counted from the edge of the area, so the outset comes on top; fractions of a pixel are
    /// dropped. A slice of 20.5 at scale 2 with an outset of 10 gives 51.
    /// </summary>
    static Sides Border(Slice slice, Sides outset, int scale) => new(
        outset.Left + (int)(slice.Left * scale), outset.Bottom + (int)(slice.Bottom * scale),
        outset.Right + (int)(slice.Right * scale), outset.Top + (int)(slice.Top * scale));

    /// <summary>
    /// Sixteen bits per channel, since faint shadows lose their hue when eight-bit colours are unpremultiplied.
    /// </summary>
    static SKImage Draw(Picture picture, SKRect canvas, bool shadow)
    {
        var size = new SKImageInfo(
            (int)(canvas.Width * picture.Scale), (int)(canvas.Height * picture.Scale), SKColorType.RgbaF16);
        using var surface = SKSurface.Create(size);
        surface.Canvas.Scale(picture.Scale);
        // Acts on points before the scale does, so the body's corner lands at Margin * scale,
        // where Scaled expects it.
        surface.Canvas.Translate(-canvas.Left, -canvas.Top);
        // One layer around the whole drawing casts a single shadow from its outline, not one from
        // each shape.
        if (shadow) surface.Canvas.SaveLayer(ContactShadow(picture.Width));
        picture.Draw(surface.Canvas, picture.Body);
        if (shadow) surface.Canvas.Restore();
        return surface.Snapshot();
    }

    /// <summary>The soft shadow that every icon has.</summary>
    static SKPaint ContactShadow(float size)
    {
        float blur = size * .022f;
        return new() { ImageFilter = SKImageFilter.CreateDropShadow(0, size * .035f, blur, blur, Palette.Ink.WithAlpha(90)) };
    }

    static SKBitmap Cut(SKImage image, SKRectI area)
    {
        var pixels = new SKBitmap(new SKImageInfo(area.Width, area.Height, SKColorType.Rgba8888, SKAlphaType.Unpremul));
        image.ReadPixels(pixels.Info, pixels.GetPixels(), pixels.RowBytes, area.Left, area.Top);
        return pixels;
    }

    /// <summary>The smallest rectangle with every pixel at least this opaque.</summary>
    static SKRectI Painted(SKImage image, byte opacity)
    {
        using var pixels = Cut(image, new SKRectI(0, 0, image.Width, image.Height));
        var bytes = pixels.GetPixelSpan();
        var found = new SKRectI(image.Width, image.Height, 0, 0);
        for (int y = 0; y < image.Height; y++)
        {
            for (int x = 0; x < image.Width; x++)
            {
                if (bytes[y * pixels.RowBytes + x * 4 + 3] < opacity) continue;
                // Right and bottom lie one past the last pixel. Rows only go down, so the bottom
                // needs no comparison: a lone pixel at 5, 7 gives 5, 7, 6, 8.
                found = new(Math.Min(found.Left, x), Math.Min(found.Top, y), Math.Max(found.Right, x + 1), y + 1);
            }
        }
        return found;
    }
}
