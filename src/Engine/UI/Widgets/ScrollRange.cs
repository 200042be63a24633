using System.Numerics;
using Engine.Maths;

namespace Engine.UI.Widgets;

/// <summary>Where a scroll view's content lies within its viewport.</summary>
/// <param name="View">The viewport, in its own space.</param>
/// <param name="Content">The content, in the viewport's space.</param>
readonly record struct ScrollRange(Area View, Area Content, bool Horizontal, bool Vertical)
{
    /// <summary>How much of the content doesn't fit.</summary>
    public Vector2 Room => Content.Size - View.Size;

    public Vector2 Position => new(PositionOn(0), PositionOn(1));

    public static ScrollRange Of(ScrollView scroll)
    {
        var (rect, view) = (scroll.Content, scroll.Viewport.Area);
        var (place, scale) = (rect.Owner.LocalPosition, rect.Owner.LocalScale);
        var size = rect.Area.Size * new Vector2(scale.X, scale.Y);
        var min = new Vector2(place.X, place.Y) - size * rect.Pivot;

        // Content that is too small counts as large as the view; its pivot says at which end it rests.
        var missing = Vector2.Max(view.Size - size, Vector2.Zero);
        return new(view, new(min - missing * rect.Pivot, size + missing), scroll.Horizontal, scroll.Vertical);
    }

    /// <summary>How far the content has to go to show a normalised position.</summary>
    public Vector2 WayTo(Vector2 position)
    {
        var way = View.Min - Room * position - Content.Min;
        return new(Horizontal ? way.X : 0, Vertical ? way.Y : 0);
    }

    /// <summary>The correction that would leave no gap after the content moved by the given offset.</summary>
    public Vector2 Overshoot(Vector2 way)
    {
        var (min, max) = (Content.Min + way - View.Min, Content.Max + way - View.Max);
        return new(Horizontal ? Gap(min.X, max.X) : 0, Vertical ? Gap(min.Y, max.Y) : 0);
    }

    /// <summary>The share of the content's height that is seen.</summary>
    public float VisibleHeight =>
        Content.Height > 0 ? Math.Clamp((View.Height - MathF.Abs(Overshoot(default).Y)) / Content.Height, 0, 1) : 1;

    /// <summary>Less than a hundredth of a unit is rounding, not a gap.</summary>
    static float Gap(float min, float max) => min > 0.01f ? -min : max < -0.01f ? -max : 0;

    /// <summary>Content that fits is seen from its beginning: the left, the top.</summary>
    float PositionOn(int axis) => Room[axis] > 0 ? (View.Min[axis] - Content.Min[axis]) / Room[axis] : axis;
}
