using System.Numerics;

namespace Engine.UI.Widgets;

static class BarDirections
{
    /// <summary>The component of a vector that the bar runs along.</summary>
    public static int Axis(this BarDirection bar) => bar is BarDirection.LeftToRight or BarDirection.RightToLeft ? 0 : 1;

    public static bool IsReversed(this BarDirection bar) => bar is BarDirection.RightToLeft or BarDirection.TopToBottom;

    /// <summary>Anchors a part of the bar to the stretch between two shares of its length.</summary>
    public static void Span(this BarDirection direction, Rect part, float from, float to)
    {
        if (direction.IsReversed()) (from, to) = (1 - to, 1 - from);
        var (min, max) = (part.AnchorMin, part.AnchorMax);
        (min[direction.Axis()], max[direction.Axis()]) = (from, to);
        (part.AnchorMin, part.AnchorMax) = (min, max);
    }

    /// <summary>The share of the way along an area at which a point lies, unclamped.</summary>
    public static float ShareOf(this BarDirection direction, Rect area, Vector2 point)
    {
        float share = area.Area.ShareOf(point)[direction.Axis()];
        return direction.IsReversed() ? 1 - share : share;
    }
}

/// <summary>Which way the value of a slider or scrollbar grows.</summary>
public enum BarDirection
{
    LeftToRight,
    RightToLeft,
    BottomToTop,
    TopToBottom,
}
