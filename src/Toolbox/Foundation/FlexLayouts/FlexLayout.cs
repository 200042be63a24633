using System.Numerics;
using System.Runtime.InteropServices;
using Engine.UI;

namespace Foundation.FlexLayouts;

/// <summary>
/// A single-line flexbox layout. Each child that takes part has a <see cref="FlexLayout"/>, too: the same component is the
/// container of its children and an item of its parent.
/// </summary>
public sealed class FlexLayout : Component, IParentChanged, IRectChanged
{
    const float SmallestSize = 0.0001f;

    FlexLayout? m_parent;
    bool m_isDirty = true;
    readonly List<FlexItem> m_items = [];

    // As a container.

    [Authored] public FlexDirection Direction { get; set { if (Set(ref field, value)) m_isDirty = true; } }

    [Authored] public JustifyContent JustifyContent { get; set { if (Set(ref field, value)) m_isDirty = true; } }

    [Authored] public AlignItems AlignItems { get; set { if (Set(ref field, value)) m_isDirty = true; } } = AlignItems.Stretch;

    [Authored]
    public bool IncludeInactiveChildren { get; set { if (Set(ref field, value)) m_isDirty = true; } }

    /// <summary>The width follows the items. Then no padding to the left or right can be a share of it.</summary>
    [Authored]
    public bool FitContentHorizontal { get; set { if (Set(ref field, value)) m_isDirty = true; } }

    /// <inheritdoc cref="FitContentHorizontal"/>
    [Authored] public bool FitContentVertical { get; set { if (Set(ref field, value)) m_isDirty = true; } }

    /// <summary>Between two items.</summary>
    [Authored] public Length Spacing { get; set { if (Set(ref field, value)) m_isDirty = true; } }

    /// <summary>Inside the container. A share is of its width for left and right, of its height for top and bottom.</summary>
    [Authored] public Edges Padding { get; set { if (Set(ref field, value)) m_isDirty = true; } }

    public Length PaddingLeft { get => Padding.Left; set => Padding = Padding with { Left = value }; }

    public Length PaddingTop { get => Padding.Top; set => Padding = Padding with { Top = value }; }

    public Length PaddingRight { get => Padding.Right; set => Padding = Padding with { Right = value }; }

    public Length PaddingBottom { get => Padding.Bottom; set => Padding = Padding with { Bottom = value }; }

    // As an item.

    /// <summary>How much of the free space the item takes, compared with the others.</summary>
    [Authored] public float Grow { get; set { if (Set(ref field, value)) m_isDirty = true; } } = 1;

    /// <summary>How much the item gives up where space is missing, compared with the others.</summary>
    [Authored] public float Shrink { get; set { if (Set(ref field, value)) m_isDirty = true; } } = 1;

    /// <summary>Before it grows or shrinks.</summary>
    [Authored] public Length Width { get; set { if (Set(ref field, value)) m_isDirty = true; } }

    /// <summary>0 for no limit.</summary>
    [Authored] public Length MinWidth { get; set { if (Set(ref field, value)) m_isDirty = true; } }

    /// <inheritdoc cref="MinWidth"/>
    [Authored] public Length MaxWidth { get; set { if (Set(ref field, value)) m_isDirty = true; } }

    /// <inheritdoc cref="Width"/>
    [Authored] public Length Height { get; set { if (Set(ref field, value)) m_isDirty = true; } }

    /// <inheritdoc cref="MinWidth"/>
    [Authored] public Length MinHeight { get; set { if (Set(ref field, value)) m_isDirty = true; } }

    /// <inheritdoc cref="MinWidth"/>
    [Authored] public Length MaxHeight { get; set { if (Set(ref field, value)) m_isDirty = true; } }

    /// <summary>Around the item. A share counts from the container as for its <see cref="Padding"/>.</summary>
    [Authored] public Edges Margin { get; set { if (Set(ref field, value)) m_isDirty = true; } }

    public Length MarginLeft { get => Margin.Left; set => Margin = Margin with { Left = value }; }

    public Length MarginTop { get => Margin.Top; set => Margin = Margin with { Top = value }; }

    public Length MarginRight { get => Margin.Right; set => Margin = Margin with { Right = value }; }

    public Length MarginBottom { get => Margin.Bottom; set => Margin = Margin with { Bottom = value }; }

    /// <summary>Otherwise the pivot goes to the upper left corner.</summary>
    [Authored] public bool KeepPivot { get; set { if (Set(ref field, value)) m_isDirty = true; } }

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

    bool FitsContent => FitContentHorizontal || FitContentVertical;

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
        (direction == FlexDirection.Column ? Width : Height).GetValue(containerSize);

    void IParentChanged.OnParentChanged()
    {
        MarkLayoutDirty(); // the old parent closes the gap
        m_parent = Owner.Parent != null ? Owner.Parent.Get<FlexLayout>() : null;
        MarkLayoutDirty();
    }

    void IRectChanged.OnRectChanged() => MarkLayoutDirty();

    // Axis 0 goes to the right, axis 1 down. The main axis is the one along the line; all else is the same for rows and
    // columns.

    int Main => (int)Direction;

    int Cross => 1 - Main;

    public void ForceUpdateLayout()
    {
        m_isDirty = false;
        CheckPaddings();
        CollectItems();
        if (EnableLogs) Trace($"FlexLayout UpdateLayout: {m_items.Count}");
        if (m_items.Count == 0) return;
        if (FitsContent) FitToContent();

        var container = Rect.Size;
        var reference = FitsContent ? Vector2.Zero : container;
        var before = Padding.Before(reference);
        var room = container - before - Padding.After(reference);
        float gap = Spacing.GetValue(room[Main]);
        var items = CollectionsMarshal.AsSpan(m_items);
        foreach (ref var item in items) Measure(ref item, container);
        if (EnableLogs) TraceShares(items, room[Main], gap);
        float free = ShareOut(items, room[Main] - gap * (items.Length - 1));
        float start = before[Main];
        Justify(MathF.Max(free, 0), items.Length, ref start, ref gap);
        if (EnableLogs) Trace($"JustifySpace: {free}, MainStart: {start}, Gap: {gap}");
        PlaceAll(items, start, gap, before[Cross], room[Cross]);
        foreach (ref var item in items)
        {
            if (item.Layout.m_isDirty) item.Layout.ForceUpdateLayout();
        }
    }

    void CheckPaddings()
    {
        if (FitContentVertical && (Padding.Top.Type, Padding.Bottom.Type) != default)
            throw new InvalidOperationException("Padding top and bottom must be in pixels when fitting content vertically.");
        if (FitContentHorizontal && (Padding.Left.Type, Padding.Right.Type) != default)
            throw new InvalidOperationException("Padding left and right must be in pixels when fitting content horizontally.");
    }

    void CollectItems()
    {
        m_items.Clear();
        foreach (var child in Owner.Children)
        {
            if (!child.ActiveSelf && !IncludeInactiveChildren) continue;
            var layout = child.Get<FlexLayout>();
            if (layout == null || !layout.Enabled) continue;
            if (layout.FitsContent && layout.m_isDirty) layout.ForceUpdateLayout(); // its size counts here
            m_items.Add(new FlexItem { Layout = layout, Rect = layout.Rect });
        }
    }

    /// <summary>Takes the size that the items have by themselves; shares of the container count as nothing.</summary>
    void FitToContent()
    {
        var size = Vector2.Zero;
        foreach (ref var item in CollectionsMarshal.AsSpan(m_items))
        {
            var own = item.Layout.OwnSize(Vector2.Zero)
                + item.Layout.Margin.Before(Vector2.Zero) + item.Layout.Margin.After(Vector2.Zero);
            size[Main] += own[Main];
            size[Cross] = MathF.Max(size[Cross], own[Cross]);
        }

        size[Main] += Spacing.GetValue(0) * (m_items.Count - 1);
        size += Padding.Before(Vector2.Zero) + Padding.After(Vector2.Zero);
        if (EnableLogs) Trace($"FitMainSize: {size[Main]}, FitCrossSize: {size[Cross]}");
        if (FitContentHorizontal) Rect.Width = size.X;
        if (FitContentVertical) Rect.Height = size.Y;
    }

    Vector2 OwnSize(Vector2 container) => new(
        FitContentHorizontal ? Rect.Width : Width.GetValue(container.X),
        FitContentVertical ? Rect.Height : Height.GetValue(container.Y));

    static void Measure(ref FlexItem item, Vector2 container)
    {
        var layout = item.Layout;
        item.Min = new Vector2(layout.MinWidth.GetValue(container.X), layout.MinHeight.GetValue(container.Y));
        item.Max = new Vector2(layout.MaxWidth.GetValue(container.X), layout.MaxHeight.GetValue(container.Y));
        item.Size = layout.OwnSize(container);
        if (layout.FitContentHorizontal) item.Min.X = item.Max.X = item.Size.X;
        if (layout.FitContentVertical) item.Min.Y = item.Max.Y = item.Size.Y;
        item.Size = new Vector2(item.Limit(item.Size.X, 0), item.Limit(item.Size.Y, 1));
        item.MarginBefore = layout.Margin.Before(container);
        item.MarginAfter = layout.Margin.After(container);
        (item.Grow, item.Shrink) = (layout.Grow, layout.Shrink);
    }

    /// <summary>
    /// Lets the items grow into free space or give up what is missing. One that meets a limit drops out, and the others share
    /// again. Returns what is left.
    /// </summary>
    float ShareOut(Span<FlexItem> items, float room)
    {
        float free = room;
        foreach (ref var item in items) free -= item.Size[Main] + item.Margins[Main];
        for (int round = 0; round < items.Length && MathF.Abs(free) > SmallestSize; round++)
        {
            bool grows = free > 0;
            float total = 0;
            foreach (ref var item in items) total += grows ? item.Grow : item.Shrink;
            if (total <= SmallestSize) break;

            float share = free / total;
            foreach (ref var item in items)
            {
                ref float factor = ref grows ? ref item.Grow : ref item.Shrink;
                if (factor <= 0) continue;
                float wanted = item.Size[Main] + share * factor;
                float size = item.Limit(wanted, Main);
                free -= size - item.Size[Main];
                item.Size[Main] = size;
                if (size != wanted) factor = 0;
            }
        }

        return free;
    }

    void Justify(float free, int count, ref float start, ref float gap)
    {
        var (atStart, between) = JustifyContent switch
        {
            JustifyContent.FlexStart => (0, 0),
            JustifyContent.FlexEnd => (free, 0),
            JustifyContent.Center => (free / 2, 0),
            JustifyContent.SpaceBetween => (0, count > 1 ? free / (count - 1) : 0),
            JustifyContent.SpaceAround => (free / count / 2, free / count),
            JustifyContent.SpaceEvenly => (free / (count + 1), free / (count + 1)),
            _ => throw new InvalidOperationException($"Unknown justify content: {JustifyContent}"),
        };
        start += atStart;
        gap += between;
    }

    void PlaceAll(Span<FlexItem> items, float start, float gap, float crossStart, float crossRoom)
    {
        foreach (ref var item in items)
        {
            var (size, position) = (item.Size, Vector2.Zero);
            position[Main] = start + item.MarginBefore[Main];
            if (AlignItems == AlignItems.Stretch) size[Cross] = item.Limit(crossRoom - item.Margins[Cross], Cross);
            position[Cross] = crossStart + AlignItems switch
            {
                AlignItems.FlexStart or AlignItems.Stretch => item.MarginBefore[Cross],
                AlignItems.FlexEnd => crossRoom - size[Cross] - item.MarginAfter[Cross],
                AlignItems.Center => (crossRoom - size[Cross]) / 2,
                _ => throw new InvalidOperationException($"Unknown align items: {AlignItems}"),
            };
            size = Vector2.Max(size, new Vector2(SmallestSize));
            item.Layout.Place(item.Rect, position, size);
            if (EnableLogs) Trace($"Child {item.Layout.Owner.Name}: p={position}, s={size}, ms={size[Main]}, cs={size[Cross]}");
            start = position[Main] + size[Main] + item.MarginAfter[Main] + gap;
        }
    }

    void Place(Rect rect, Vector2 position, Vector2 size)
    {
        rect.AnchorMin = rect.AnchorMax = Vector2.UnitY;
        if (!KeepPivot) rect.Pivot = Vector2.UnitY;
        rect.SizeDelta = size;
        rect.AnchoredPosition = new Vector2(position.X, -position.Y) + (rect.Pivot - Vector2.UnitY) * size;
    }

    // Debug output: what the layout measured, and how it shared out the space.

    [Authored] public bool EnableLogs { get; set; }

    void Trace(string line) => Log.Message(line, this);

    void TraceShares(ReadOnlySpan<FlexItem> items, float room, float gap)
    {
        float total = 0, grow = 0, shrink = 0;
        foreach (ref readonly var item in items)
        {
            float size = item.Size[Main] + item.Margins[Main];
            Trace($"Child {item.Layout.Owner.Name} Width: {item.Size.X}, Height: {item.Size.Y}, MainSize: {item.Size[Main]}, "
                + $"CrossSize: {item.Size[Cross]}, MainSizeAddition: {size}, Grow: {item.Grow}, Shrink: {item.Shrink}");
            (total, grow, shrink) = (total + size, grow + item.Grow, shrink + item.Shrink);
        }

        Trace($"TotalMainSize: {total}, MainAxisSize: {room}, RemainingMainSize: {room - total - gap * (items.Length - 1)}, "
            + $"TotalGrow: {grow}, TotalShrink: {shrink}, Gap: {gap}");
    }
}
