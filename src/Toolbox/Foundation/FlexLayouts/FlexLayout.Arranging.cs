/*
 * Arranges the children of a container along one line. ForceUpdateLayout collects them, fits the
 * container to them if asked, measures each, shares out the space on the main axis, justifies the
 * line, places the items and lets those still dirty arrange their own children. A dirty child that
 * fits its content is laid out before it is measured, because its size counts in the line; others
 * wait until they have been given theirs. The steps share m_items and change its entries in place
 * through a span, so the list must not grow or shrink meanwhile.
 */
using System.Numerics;
using System.Runtime.InteropServices;
using Engine.UI;

namespace Foundation.FlexLayouts;

/// <summary>
/// Axis 0 goes to the right, axis 1 down. The main axis is the one along the line; all else is the same for rows and columns.
/// </summary>
public sealed partial class FlexLayout
{
    /// <summary>
    /// Space or a sum of factors within this counts as zero. It is also the least size an item is
    /// placed with.
    /// </summary>
    const float SmallestSize = 0.0001f;

    readonly List<FlexItem> m_items = [];

    /// <summary>
    /// Relies on Row being 0 and Column 1, as the value serves as an index into vectors.
    /// </summary>
    int Main => (int)m_direction;

    int Cross => 1 - Main;

    public void ForceUpdateLayout()
    {
        // Cleared first, so that a change arriving during the run can mark the layout for another
        // one.
        m_isDirty = false;
        CheckPaddings();
        CollectItems();
        if (EnableLogs) Trace($"FlexLayout UpdateLayout: {m_items.Count}");
        if (m_items.Count == 0) return;
        if (FitsContent) FitToContent();

        var container = Rect.Size;
        // With either axis fitted, paddings resolve against zero on both, in agreement with
        // FitToContent.
        var reference = FitsContent ? Vector2.Zero : container;
        var before = m_padding.Before(reference);
        var room = container - before - m_padding.After(reference);
        float gap = m_spacing.GetValue(room[Main]);
        var items = CollectionsMarshal.AsSpan(m_items);
        foreach (ref var item in items) Measure(ref item, container);
        if (EnableLogs) TraceShares(items, room[Main], gap);
        // The gaps come off first: three items in a room of 320 with a gap of 10 share 300.
        float free = ShareOut(items, room[Main] - gap * (items.Length - 1));
        float start = before[Main];
        // A negative rest counts as 0, so items that can't shrink enough run over the far end and
        // leave start and gap alone.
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
        // The default pair means that both sides are in pixels. A share of a height that itself
        // follows from the content would be circular.
        if (m_fitContentVertical && (m_padding.Top.Type, m_padding.Bottom.Type) != default)
            throw new InvalidOperationException("Padding top and bottom must be in pixels when fitting content vertically.");
        if (m_fitContentHorizontal && (m_padding.Left.Type, m_padding.Right.Type) != default)
            throw new InvalidOperationException("Padding left and right must be in pixels when fitting content horizontally.");
    }

    void CollectItems()
    {
        m_items.Clear();
        foreach (var child in Owner.Children)
        {
            if (!child.ActiveSelf && !m_includeInactiveChildren) continue;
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
                + item.Layout.m_margin.Before(Vector2.Zero) + item.Layout.m_margin.After(Vector2.Zero);
            // Items of 100 x 30 and 50 x 40 in a row, with a gap of 10 and a padding of 5 all
            // round, need 150 + 10 + 10 = 170 by 40 + 10 = 50.
            size[Main] += own[Main];
            size[Cross] = MathF.Max(size[Cross], own[Cross]);
        }

        size[Main] += m_spacing.GetValue(0) * (m_items.Count - 1);
        size += m_padding.Before(Vector2.Zero) + m_padding.After(Vector2.Zero);
        if (EnableLogs) Trace($"FitMainSize: {size[Main]}, FitCrossSize: {size[Cross]}");
        if (m_fitContentHorizontal) Rect.Width = size.X;
        if (m_fitContentVertical) Rect.Height = size.Y;
    }

    /// <summary>
    /// A fitted axis reads what FitToContent last wrote to the Rect, so the child's own layout has
    /// to run before this.
    /// </summary>
    Vector2 OwnSize(Vector2 container) => new(
        m_fitContentHorizontal ? Rect.Width : m_width.GetValue(container.X),
        m_fitContentVertical ? Rect.Height : m_height.GetValue(container.Y));

    static void Measure(ref FlexItem item, Vector2 container)
    {
        var layout = item.Layout;
        item.Min = new Vector2(layout.m_minWidth.GetValue(container.X), layout.m_minHeight.GetValue(container.Y));
        item.Max = new Vector2(layout.m_maxWidth.GetValue(container.X), layout.m_maxHeight.GetValue(container.Y));
        item.Size = layout.OwnSize(container);
        // Equal limits pin a fitted size above 0, so that growing, shrinking or stretching leaves
        // it alone.
        if (layout.m_fitContentHorizontal) item.Min.X = item.Max.X = item.Size.X;
        if (layout.m_fitContentVertical) item.Min.Y = item.Max.Y = item.Size.Y;
        item.Size = new Vector2(item.Limit(item.Size.X, 0), item.Limit(item.Size.Y, 1));
        item.MarginBefore = layout.m_margin.Before(container);
        item.MarginAfter = layout.m_margin.After(container);
        (item.Grow, item.Shrink) = (layout.m_grow, layout.m_shrink);
    }

    /// <summary>
    /// Lets the items grow into free space or give up what is missing. One that meets a limit drops out, and the others share
    /// again. Returns what is left.
    /// </summary>
    float ShareOut(Span<FlexItem> items, float room)
    {
        // Take a room of 300 and two items of 50 that grow by 1, the first limited to 80. Of the
        // 200 free, each wants 100; the first stops at 80 and drops out, the second reaches 150,
        // and 70 is left. The next round gives that to the second, which ends at 220.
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
                // The share is negative where space is missing. Unlike in CSS, shrinking isn't
                // weighted by size: with 30 missing, factors of 1 and 2 give up 10 and 20.
                float wanted = item.Size[Main] + share * factor;
                float size = item.Limit(wanted, Main);
                free -= size - item.Size[Main];
                item.Size[Main] = size;
                if (size != wanted) factor = 0;
            }
        }

        return free;
    }

    /// <summary>
    /// With 60 free and three items, SpaceBetween adds 30 to the gap, SpaceAround starts 10 in and
    /// adds 20, and SpaceEvenly uses 15 for both.
    /// </summary>
    void Justify(float free, int count, ref float start, ref float gap)
    {
        var (atStart, between) = m_justifyContent switch
        {
            JustifyContent.FlexStart => (0, 0),
            JustifyContent.FlexEnd => (free, 0),
            JustifyContent.Center => (free / 2, 0),
            JustifyContent.SpaceBetween => (0, count > 1 ? free / (count - 1) : 0),
            JustifyContent.SpaceAround => (free / count / 2, free / count),
            JustifyContent.SpaceEvenly => (free / (count + 1), free / (count + 1)),
            _ => throw new InvalidOperationException($"Unknown justify content: {m_justifyContent}"),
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
            // Stretching replaces the measured size, but the item's limits still hold.
            if (m_alignItems == AlignItems.Stretch) size[Cross] = item.Limit(crossRoom - item.Margins[Cross], Cross);
            position[Cross] = crossStart + m_alignItems switch
            {
                AlignItems.FlexStart or AlignItems.Stretch => item.MarginBefore[Cross],
                AlignItems.FlexEnd => crossRoom - size[Cross] - item.MarginAfter[Cross],
                AlignItems.Center => (crossRoom - size[Cross]) / 2,
                _ => throw new InvalidOperationException($"Unknown align items: {m_alignItems}"),
            };
            size = Vector2.Max(size, new Vector2(SmallestSize));
            item.Layout.Place(item.Rect, position, size);
            if (EnableLogs) Trace($"Child {item.Layout.Owner.Name}: p={position}, s={size}, ms={size[Main]}, cs={size[Cross]}");
            // The position already contains the margin before, so only the one after is added.
            start = position[Main] + size[Main] + item.MarginAfter[Main] + gap;
        }
    }

    void Place(Rect rect, Vector2 position, Vector2 size)
    {
        rect.AnchorMin = rect.AnchorMax = Vector2.UnitY;
        if (!m_keepPivot) rect.Pivot = Vector2.UnitY;
        rect.SizeDelta = size;
        // The layout counts down and the Rect up, hence the minus. A kept pivot moves the position
        // by its distance from the upper left corner: (0.5, 0.5) at a size of 100 x 40 adds (50,
        // -20).
        rect.AnchoredPosition = new Vector2(position.X, -position.Y) + (rect.Pivot - Vector2.UnitY) * size;
    }
}
