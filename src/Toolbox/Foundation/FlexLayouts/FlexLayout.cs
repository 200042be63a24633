using Engine.Objects;
using Engine.UI;

namespace Foundation.FlexLayouts;

/// <summary>
/// A single-line flexbox layout. Each child that takes part has a <see cref="FlexLayout"/>, too: the same component is the
/// container of its children and an item of its parent.
/// </summary>
public sealed partial class FlexLayout : Component, IParentChanged, IRectChanged
{
    FlexDirection m_direction;
    JustifyContent m_justifyContent;
    AlignItems m_alignItems = AlignItems.Stretch;
    bool m_includeInactiveChildren, m_fitContentHorizontal, m_fitContentVertical, m_keepPivot;
    Length m_spacing, m_width, m_minWidth, m_maxWidth, m_height, m_minHeight, m_maxHeight;
    Edges m_padding, m_margin;
    float m_grow = 1, m_shrink = 1;
    FlexLayout? m_parent;
    bool m_isDirty = true;

    // As a container.

    [Authored] public FlexDirection Direction { get => m_direction; set => Change(ref m_direction, value); }

    [Authored] public JustifyContent JustifyContent { get => m_justifyContent; set => Change(ref m_justifyContent, value); }

    [Authored] public AlignItems AlignItems { get => m_alignItems; set => Change(ref m_alignItems, value); }

    [Authored]
    public bool IncludeInactiveChildren
    {
        get => m_includeInactiveChildren;
        set => Change(ref m_includeInactiveChildren, value);
    }

    /// <summary>The width follows the items. Then no padding to the left or right can be a share of it.</summary>
    [Authored]
    public bool FitContentHorizontal { get => m_fitContentHorizontal; set => Change(ref m_fitContentHorizontal, value); }

    /// <inheritdoc cref="FitContentHorizontal"/>
    [Authored] public bool FitContentVertical { get => m_fitContentVertical; set => Change(ref m_fitContentVertical, value); }

    /// <summary>Between two items.</summary>
    [Authored] public Length Spacing { get => m_spacing; set => Change(ref m_spacing, value); }

    /// <summary>Inside the container. A share is of its width for left and right, of its height for top and bottom.</summary>
    [Authored] public Edges Padding { get => m_padding; set => Change(ref m_padding, value); }

    public Length PaddingLeft { get => m_padding.Left; set => Padding = m_padding with { Left = value }; }

    public Length PaddingTop { get => m_padding.Top; set => Padding = m_padding with { Top = value }; }

    public Length PaddingRight { get => m_padding.Right; set => Padding = m_padding with { Right = value }; }

    public Length PaddingBottom { get => m_padding.Bottom; set => Padding = m_padding with { Bottom = value }; }

    // As an item.

    /// <summary>How much of the free space the item takes, compared with the others.</summary>
    [Authored] public float Grow { get => m_grow; set => Change(ref m_grow, value); }

    /// <summary>How much the item gives up where space is missing, compared with the others.</summary>
    [Authored] public float Shrink { get => m_shrink; set => Change(ref m_shrink, value); }

    /// <summary>Before it grows or shrinks.</summary>
    [Authored] public Length Width { get => m_width; set => Change(ref m_width, value); }

    /// <summary>0 for no limit.</summary>
    [Authored] public Length MinWidth { get => m_minWidth; set => Change(ref m_minWidth, value); }

    /// <inheritdoc cref="MinWidth"/>
    [Authored] public Length MaxWidth { get => m_maxWidth; set => Change(ref m_maxWidth, value); }

    /// <inheritdoc cref="Width"/>
    [Authored] public Length Height { get => m_height; set => Change(ref m_height, value); }

    /// <inheritdoc cref="MinWidth"/>
    [Authored] public Length MinHeight { get => m_minHeight; set => Change(ref m_minHeight, value); }

    /// <inheritdoc cref="MinWidth"/>
    [Authored] public Length MaxHeight { get => m_maxHeight; set => Change(ref m_maxHeight, value); }

    /// <summary>Around the item. A share counts from the container as for its <see cref="Padding"/>.</summary>
    [Authored] public Edges Margin { get => m_margin; set => Change(ref m_margin, value); }

    public Length MarginLeft { get => m_margin.Left; set => Margin = m_margin with { Left = value }; }

    public Length MarginTop { get => m_margin.Top; set => Margin = m_margin with { Top = value }; }

    public Length MarginRight { get => m_margin.Right; set => Margin = m_margin with { Right = value }; }

    public Length MarginBottom { get => m_margin.Bottom; set => Margin = m_margin with { Bottom = value }; }

    /// <summary>Otherwise the pivot goes to the upper left corner.</summary>
    [Authored] public bool KeepPivot { get => m_keepPivot; set => Change(ref m_keepPivot, value); }

    public Rect Rect
    {
        get
        {
            var rect = Rect.Of(Owner);
            return rect != null
                ? rect
                : throw new InvalidOperationException($"{Owner.Name} has a FlexLayout and needs a Rect beside it.");
        }
    }

    bool FitsContent => m_fitContentHorizontal || m_fitContentVertical;

    public override void OnEnable() => ((IParentChanged)this).OnParentChanged();

    public override void OnDisable() => MarkLayoutDirty();

    public override void OnLateUpdate()
    {
        if (m_isDirty) ForceUpdateLayout();
    }

    /// <summary>Lets this container and all above it arrange their children late in the frame.</summary>
    public void MarkLayoutDirty()
    {
        for (var layout = this; layout != null; layout = layout.m_parent) layout.m_isDirty = true;
    }

    /// <summary>The topmost container above without a gap; itself if its parent isn't one.</summary>
    public FlexLayout GetRoot()
    {
        var root = this;
        while (root.m_parent != null) root = root.m_parent;
        return root;
    }

    public List<FlexLayout> GetChildren()
    {
        var layouts = new List<FlexLayout>();
        foreach (var child in Owner.Children)
        {
            var layout = child.Get<FlexLayout>();
            if (layout != null) layouts.Add(layout);
        }

        return layouts;
    }

    /// <summary>What this takes across a line of that direction.</summary>
    public float GetCrossAxisSize(FlexDirection direction, float containerSize) =>
        (direction == FlexDirection.Column ? m_width : m_height).GetValue(containerSize);

    void IParentChanged.OnParentChanged()
    {
        MarkLayoutDirty(); // the old parent closes the gap
        m_parent = Owner.Parent != null ? Owner.Parent.Get<FlexLayout>() : null;
        MarkLayoutDirty();
    }

    void IRectChanged.OnRectChanged() => MarkLayoutDirty();

    /// <summary>Arranges the items anew. An item that wants another place itself calls <see cref="MarkLayoutDirty"/>.</summary>
    void Change<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value)) return;
        field = value;
        m_isDirty = true;
    }
}
