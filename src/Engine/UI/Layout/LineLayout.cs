/*
 * Sums the children's sizes along its direction and takes their maximum across it, then gives each
 * child a cell and positions it there. Placing in line relies on the totals stored by the last
 * measuring of the same axis. Both passes read a child through SizesOf, so the control and expand
 * settings count alike in both. The direction comes from the subclass.
 */
using Engine.Objects;

namespace Engine.UI.Layout;

/// <summary>
/// Base of the layouts that arrange children in a row or column. It changes their sizes only if set to control them.
/// </summary>
public abstract class LineLayout(Axis direction) : LayoutGroup
{
    [Authored] public float Spacing { get; set { if (Set(ref field, value)) SetDirty(); } }

    /// <summary>Children get the width they want instead of keeping their own.</summary>
    [Authored] public bool ControlWidth { get; set { if (Set(ref field, value)) SetDirty(); } }

    /// <inheritdoc cref="ControlWidth"/>
    [Authored] public bool ControlHeight { get; set { if (Set(ref field, value)) SetDirty(); } }

    /// <summary>Children share all the width there is, even if none of them wants it.</summary>
    [Authored] public bool ExpandWidth { get; set { if (Set(ref field, value)) SetDirty(); } }

    /// <inheritdoc cref="ExpandWidth"/>
    [Authored] public bool ExpandHeight { get; set { if (Set(ref field, value)) SetDirty(); } }

    protected override LayoutSizes MeasureChildren(Axis axis)
    {
        var total = default(LayoutSizes);
        foreach (var child in Children)
        {
            var sizes = SizesOf(child, axis);
            total = axis == direction ? total.And(sizes, Spacing) : total.Or(sizes);
        }

        // And has added the spacing once per child, which is one gap too many: three children 10
        // apart bring 30, so 10 is taken off again.
        float extra = PaddingOf(axis) - (axis == direction && Children.Length > 0 ? Spacing : 0);
        return new(total.Min + extra, total.Preferred + extra, total.Flexible);
    }

    internal override void Place(Axis axis)
    {
        if (axis == direction) PlaceInLine(axis);
        else PlaceAcross(axis);
    }

    void PlaceInLine(Axis axis)
    {
        var total = GetSizes(axis);
        float room = Rect.Size[(int)axis];
        float spare = room - total.Preferred;
        // Alignment matters only if no child takes up the spare room. Otherwise, and when room is
        // short, the line begins right after the padding.
        bool isAligned = spare > 0 && total.Flexible == 0;
        float position = isAligned ? StartOf(axis, total.Preferred - PaddingOf(axis)) : PaddingBefore(axis);
        float share = spare > 0 && total.Flexible > 0 ? spare / total.Flexible : 0;
        // How far cells grow from minimum to preferred: totals of 100 and 200 in a room of 150
        // give 0.5. With less room than the minimum it stays 0, and the cells keep their minimum
        // even if they reach beyond the edge.
        float growth = total.Preferred > total.Min ? Math.Clamp((room - total.Min) / (total.Preferred - total.Min), 0, 1) : 0;
        foreach (var child in Children)
        {
            var sizes = SizesOf(child, axis);
            float cell = sizes.Min + (sizes.Preferred - sizes.Min) * growth + sizes.Flexible * share;
            PlaceInCell(child, axis, position, cell);
            position += cell + Spacing;
        }
    }

    void PlaceAcross(Axis axis)
    {
        float room = Rect.Size[(int)axis] - PaddingOf(axis);
        foreach (var child in Children)
        {
            var sizes = SizesOf(child, axis);
            // The minimum wins over the room: a child that needs at least 100 gets 100 even where
            // only 80 are free.
            float cell = MathF.Max(sizes.Min, MathF.Min(room, sizes.Flexible > 0 ? room : sizes.Preferred));
            PlaceInCell(child, axis, StartOf(axis, cell), cell);
        }
    }

    void PlaceInCell(Rect child, Axis axis, float start, float cell)
    {
        // A child that isn't controlled keeps its size and is aligned within its cell: 100 wide in
        // a cell of 150, centered, it moves by 25.
        float size = Controls(axis) ? cell : OwnSize(child, axis);
        Put(child, axis, start + (cell - size) * AlignmentOf(axis), size);
    }

    LayoutSizes SizesOf(Rect child, Axis axis)
    {
        // Equal minimum and preferred sizes keep the cell of a child that isn't controlled from
        // shrinking below it.
        var sizes = Controls(axis) ? LayoutSizes.Of(child, axis) : new LayoutSizes(OwnSize(child, axis), OwnSize(child, axis), 0);
        return Expands(axis) ? sizes with { Flexible = MathF.Max(sizes.Flexible, 1) } : sizes;
    }

    /// <summary>The size that a child gives itself, which it may not have taken yet.</summary>
    static float OwnSize(Rect child, Axis axis)
    {
        var fitter = SizeFitter.Of(child);
        // Fitters resize their object only in the placing pass, after the parent has measured, so
        // the child's current size may be outdated. A negative wish means that the axis is free,
        // and then the current size counts.
        return fitter != null && fitter.Wanted(child, axis) is >= 0 and var wanted ? wanted : child.Size[(int)axis];
    }

    bool Controls(Axis axis) => axis == Axis.Horizontal ? ControlWidth : ControlHeight;

    bool Expands(Axis axis) => axis == Axis.Horizontal ? ExpandWidth : ExpandHeight;
}
