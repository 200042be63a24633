/*
 * Cuts the area into nine patches along its borders and redraws them closer together: corners keep
 * their size, while the middle column and row shrink to a few pixels. The border is returned
 * unchanged, since it holds for the shortened picture too.
 */
using SkiaSharp;

namespace Art.Atlas;

/// <summary>Shortens the stretching middle of a sliced picture, so that a whole popup takes little of its atlas.</summary>
static class Squeezer
{
    public static (SKBitmap Pixels, Sides Border) Squeeze(SKImage image, SKRectI area, Sides border, int rows)
    {
        int[] fromX = [area.Left, area.Left + border.Left, area.Right - border.Right, area.Right];
        int[] fromY = [area.Top, area.Top + border.Top, area.Bottom - border.Bottom, area.Bottom];
        // A middle that is already narrower keeps its width. With borders of 30 in an area 300
        // wide, 240 columns become 4 and toX is 0, 30, 34, 64.
        int columns = Math.Min(Slice.Columns, fromX[2] - fromX[1]);
        rows = Math.Min(rows, fromY[2] - fromY[1]);
        if (columns < 1 || rows < 1) throw new InvalidOperationException("A sliced picture needs a middle that stretches.");
        int[] toX = [0, border.Left, border.Left + columns, border.Left + columns + border.Right];
        int[] toY = [0, border.Top, border.Top + rows, border.Top + rows + border.Bottom];

        using var surface = SKSurface.Create(new SKImageInfo(toX[3], toY[3], SKColorType.RgbaF16));
        // Writes each patch with its own alpha in place of what is there, without blending.
        using var replace = new SKPaint { BlendMode = SKBlendMode.Src };
        for (int y = 0; y < 3; y++)
        {
            for (int x = 0; x < 3; x++)
            {
                var from = new SKRect(fromX[x], fromY[y], fromX[x + 1], fromY[y + 1]);
                var to = new SKRect(toX[x], toY[y], toX[x + 1], toY[y + 1]);
                surface.Canvas.DrawImage(image, from, to, new SKSamplingOptions(SKFilterMode.Linear), replace);
            }
        }
        var pixels = new SKBitmap(new SKImageInfo(toX[3], toY[3], SKColorType.Rgba8888, SKAlphaType.Unpremul));
        surface.ReadPixels(pixels.Info, pixels.GetPixels(), pixels.RowBytes, 0, 0);
        return (pixels, border);
    }
}
