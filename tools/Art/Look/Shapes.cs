/*
 * Builds rectangles and closed outlines, and wraps canvas state around drawing callbacks. Within,
 * At and Mirrored save the canvas, change its clip or transform, run the callback and restore, so
 * they can be nested and leave later drawing untouched. Each path maker hands a new SKPath to the
 * caller, who owns it.
 */
using SkiaSharp;

namespace Art.Look;

/// <summary>Rectangles and outlines that many drawings share.</summary>
static class Shapes
{
    public static SKRect Box(float x, float y, float width, float height) => new(x, y, x + width, y + height);

    public static SKRect Around(float x, float y, float width, float height) => Box(x - width / 2, y - height / 2, width, height);

    public static SKRect Grow(this SKRect rect, float by) => SKRect.Inflate(rect, by, by);

    public static SKRect Lower(this SKRect rect, float by)
    {
        rect.Offset(0, by);
        return rect;
    }

    public static void Round(this SKCanvas canvas, SKRect rect, float radius, SKPaint paint)
    {
        // A radius over half the shorter side is cut back: 9 on a box of 20 by 8 becomes 4. Width
        // and height must not be negative, since Clamp throws when its upper bound is below 0.
        radius = Math.Clamp(radius, 0, Math.Min(rect.Width, rect.Height) / 2);
        canvas.DrawRoundRect(rect, radius, radius, paint);
    }

    /// <summary>Draws only within a rounded rectangle.</summary>
    public static void Within(this SKCanvas canvas, SKRect rect, float radius, Action draw)
    {
        canvas.Save();
        canvas.ClipRoundRect(new SKRoundRect(rect, radius), antialias: true);
        draw();
        canvas.Restore();
    }

    /// <summary>Draws with a translation, rotation and scale.</summary>
    public static void At(this SKCanvas canvas, float x, float y, Action draw, float turn = 0, float scale = 1)
    {
        canvas.Save();
        // The steps reach a point in reverse: it is scaled, turned, then moved, so turn and scale
        // do not shift x and y.
        canvas.Translate(x, y);
        canvas.RotateDegrees(turn);
        canvas.Scale(scale);
        draw();
        canvas.Restore();
    }

    public static void Mirrored(this SKCanvas canvas, Action draw)
    {
        canvas.Save();
        canvas.Scale(-1, 1);
        draw();
        canvas.Restore();
    }

    public static SKPath Polygon(params SKPoint[] corners)
    {
        var path = new SKPathBuilder();
        path.AddPoly(corners, true);
        return path.Detach();
    }

    public static SKPath Star(float x, float y, float outer, float inner, int points = 5, float turn = -90)
    {
        var corners = new SKPoint[points * 2];
        for (int i = 0; i < corners.Length; i++)
        {
            // Corners alternate between outer and inner reach, 180 / points degrees apart, which
            // is 36 for five. y grows downwards, so -90 puts the first tip at the top.
            float angle = float.DegreesToRadians(turn + i * 180f / points);
            float reach = i % 2 == 0 ? outer : inner;
            corners[i] = new(x + MathF.Cos(angle) * reach, y + MathF.Sin(angle) * reach);
        }
        return Polygon(corners);
    }

    public static SKPath Heart(float x, float y, float size)
    {
        float s = size;
        var path = new SKPathBuilder();
        // The outline starts at the foot, and its right half mirrors the left. For size 92 around
        // 0 the foot lies at 42.3 and the lobes peak near -40.5.
        path.MoveTo(x, y + s * .46f);
        path.CubicTo(x - s * .62f, y + s * .08f, x - s * .60f, y - s * .44f, x - s * .26f, y - s * .44f);
        path.CubicTo(x - s * .10f, y - s * .44f, x, y - s * .33f, x, y - s * .22f);
        path.CubicTo(x, y - s * .33f, x + s * .10f, y - s * .44f, x + s * .26f, y - s * .44f);
        path.CubicTo(x + s * .60f, y - s * .44f, x + s * .62f, y + s * .08f, x, y + s * .46f);
        path.Close();
        return path.Detach();
    }
}
