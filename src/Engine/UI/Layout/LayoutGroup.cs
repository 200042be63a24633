using System.Numerics;
using System.Runtime.InteropServices;
using Engine.Objects;

namespace Engine.UI.Layout;

/// <summary>Arranges the active children of its object, those that have a rectangle and don't ignore layouts.</summary>
public abstract class LayoutGroup : Component, ILayoutSizes, IRectChanged
{
    readonly List<Rect> m_children = [];
    readonly LayoutSizes[] m_sizes = new LayoutSizes[2];
    Vector4 m_padding;
    Alignment m_alignment;

    /// <summary>Room left free inside the rectangle: left, top, right, bottom.</summary>
    [Authored] public Vector4 Padding { get => m_padding; set => Change(ref m_padding, value); }

    [Authored] public Alignment Alignment { get => m_alignment; set => Change(ref m_alignment, value); }

    /// <summary>The children that take part, in their order.</summary>
    internal ReadOnlySpan<Rect> Children => CollectionsMarshal.AsSpan(m_children);

    protected Rect Rect => Rect.Of(Owner)!;

    public override void OnEnable()
    {
        Owner.GetOrAdd<Rect>();
        Layouts.Add(this);
    }

    public override void OnDisable() => Layouts.Remove(this);

    public void OnRectChanged() => Layouts.SetDirty(Owner);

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

    /// <summary>The padding before the first child: on the left or at the top.</summary>
    protected float PaddingBefore(Axis axis) => axis == Axis.Horizontal ? m_padding.X : m_padding.Y;

    protected float PaddingOf(Axis axis) => axis == Axis.Horizontal ? m_padding.X + m_padding.Z : m_padding.Y + m_padding.W;

    /// <summary>0 for the left or the top, 1 for the right or the bottom.</summary>
    protected float AlignmentOf(Axis axis) => (axis == Axis.Horizontal ? (int)m_alignment % 3 : (int)m_alignment / 3) * 0.5f;

    /// <summary>The offset from the edge at which children of that total size begin.</summary>
    protected float StartOf(Axis axis, float needed) =>
        PaddingBefore(axis) + (Rect.Size[(int)axis] - PaddingOf(axis) - needed) * AlignmentOf(axis);

    /// <summary>Anchors a child to the left or the upper edge.</summary>
    protected static void Put(Rect child, Axis axis, float distance, float size) =>
        child.SetInset(axis == Axis.Horizontal ? Edge.Left : Edge.Top, distance, size);

    protected void Change<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value)) return;
        field = value;
        Layouts.SetDirty(Owner);
    }

    static bool TakesPart(SceneObject child)
    {
        if (!child.ActiveSelf || Rect.Of(child) == null) return false;
        var element = child.Get<LayoutElement>();
        return element == null || !element.IgnoreLayout || !element.Enabled;
    }
}
