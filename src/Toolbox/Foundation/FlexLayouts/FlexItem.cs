using System.Numerics;
using Engine.UI;

namespace Foundation.FlexLayouts;

/// <summary>What a container has to know of a child while it arranges them. Distances run to the right and down.</summary>
struct FlexItem
{
    public required FlexLayout Layout;
    public required Rect Rect;
    public Vector2 Size;
    public Vector2 Min;
    public Vector2 Max;
    public Vector2 MarginBefore;
    public Vector2 MarginAfter;
    public float Grow;
    public float Shrink;

    public readonly Vector2 Margins => MarginBefore + MarginAfter;

    /// <summary>A limit of 0 means no limit; the minimum wins a conflict.</summary>
    public readonly float Limit(float size, int axis)
    {
        if (Max[axis] > 0) size = MathF.Min(size, Max[axis]);
        return MathF.Max(size, Min[axis]);
    }
}
