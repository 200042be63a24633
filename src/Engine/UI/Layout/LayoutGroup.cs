using System.Numerics;
using System.Runtime.InteropServices;
using Engine.Objects;

namespace Engine.UI.Layout;

/// <summary>Arranges the active children of its object, those that have a rectangle and don't ignore layouts.</summary>
public abstract class LayoutGroup : Component, ILayoutSizes, IRectChanged
{
    readonly List<Rect> m_children = [];
    readonly LayoutSizes[] m_sizes = new LayoutSizes[2];

    /// <summary>Room left free inside the rectangle: left, top, right, bottom.</summary>
    [Authored] public Vector4 Padding { get; set { if (Set(ref field, value)) SetDirty(); } }

    [Authored] public Alignment Alignment { get; set { if (Set(ref field, value)) SetDirty(); } }

    /// <summary>The children that take part, in their order.</summary>
    internal ReadOnlySpan<Rect> Children => CollectionsMarshal.AsSpan(m_children);

    protected Rect Rect => Rect.Of(Owner)!;

    public override void OnEnable()
    {
        Owner.GetOrAdd<Rect>();
        Layouts.Add(this);
    }

    public override void OnDisable() => Layouts.Remove(this);

    public void OnRectChanged() => SetDirty();

    public LayoutSizes GetSizes(Axis axis) => m_sizes[(int)axis];

    internal void CollectChildren()
    {
        m_children.Clear();
        foreach (var child in Owner.Children)
        {
            if (TakesPart(child)) m_children.Add(Rect.Of(child)!);
        }
    }

    /// <summary>Whether the children differ from those arranged last.</summary>
    internal bool HasOtherChildren()
    {
        int count = 0;
        foreach (var child in Owner.Children)
        {
            if (!TakesPart(child)) continue;
            if (count == m_children.Count || !ReferenceEquals(m_children[count].Owner, child)) return true;
            count++;
        }

        return count != m_children.Count;
    }

    internal void Measure(Axis axis) => m_sizes[(int)axis] = MeasureChildren(axis);

    /// <summary>Gives all children their place along one axis, and their size if the layout decides it.</summary>
    internal abstract void Place(Axis axis);

    protected abstract LayoutSizes MeasureChildren(Axis axis);

    protected void SetDirty() => Layouts.SetDirty(Owner);

    /// <summary>The padding before the first child: on the left or at the top.</summary>
    protected float PaddingBefore(Axis axis) => axis == Axis.Horizontal ? Padding.X : Padding.Y;

    protected float PaddingOf(Axis axis) => axis == Axis.Horizontal ? Padding.X + Padding.Z : Padding.Y + Padding.W;

    /// <summary>0 for the left or the top, 1 for the right or the bottom.</summary>
    protected float AlignmentOf(Axis axis) => (axis == Axis.Horizontal ? (int)Alignment % 3 : (int)Alignment / 3) * 0.5f;

    /// <summary>The offset from the edge at which children of that total size begin.</summary>
    protected float StartOf(Axis axis, float needed) =>
        PaddingBefore(axis) + (Rect.Size[(int)axis] - PaddingOf(axis) - needed) * AlignmentOf(axis);

    /// <summary>Anchors a child to the left or the upper edge.</summary>
    protected static void Put(Rect child, Axis axis, float distance, float size) =>
        child.SetInset(axis == Axis.Horizontal ? Edge.Left : Edge.Top, distance, size);

    static bool TakesPart(SceneObject child)
    {
        if (!child.ActiveSelf || Rect.Of(child) == null) return false;
        var element = child.Get<LayoutElement>();
        return element == null || !element.IgnoreLayout || !element.Enabled;
    }
}
