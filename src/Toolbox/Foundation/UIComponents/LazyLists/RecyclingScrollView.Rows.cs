/*
 * Turns the controller's row heights into positions and keeps views only for rows in or near the
 * viewport. Measure fills the arrays that UpdateVisibility then searches for the range to show;
 * views that left it go back to the controller, and new ones are requested and placed. UpdatePage
 * splits the position into a page and a remainder, and after a change of page PlaceViews has to
 * move the views that exist.
 */
using System.Numerics;

namespace Foundation.UIComponents;

/// <summary>The rows' positions, and the views of the visible ones.</summary>
public sealed partial class RecyclingScrollView
{
    /// <summary>
    /// Floats lose precision far down a long list, so the content never moves further than this; then it is rebased, and the
    /// views move back by as much.
    /// </summary>
    const double PageSize = 5000;

    readonly List<LazyVisibleItem> m_visibleItems = new(32);
    readonly HashSet<int> m_visibleIndices = new(32);

    /// <summary>Where each row ends.</summary>
    double[] m_ends = [];
    float[] m_heights = [];
    double m_totalHeight;
    int m_page;
    bool m_pageDirty;

    /// <summary>The rows that have views, both included; -1 if there are none.</summary>
    public int VisibleIndexRangeStart { get; private set; } = -1;

    /// <inheritdoc cref="VisibleIndexRangeStart"/>
    public int VisibleIndexRangeEnd { get; private set; } = -1;

    public float GetHeight(int index)
    {
        // As a uint a negative index becomes huge, so one comparison rejects both ends.
        if ((uint)index >= (uint)m_itemCount)
            throw new IndexOutOfRangeException($"Index {index} is out of range. Length: {m_itemCount}");
        return m_heights[index];
    }

    void Measure(IRecyclingScrollViewController controller)
    {
        m_heights = new float[m_itemCount];
        if (controller.GetIsFixedHeight()) Array.Fill(m_heights, controller.GetFixedHeight());
        else controller.GetDynamicHeights(m_heights);

        m_ends = new double[m_itemCount];
        // Starting one spacing below 0 cancels the gap before the first row. With spacing 10 and
        // heights 100 and 50 the ends are 100 and 160, and the total is 160.
        double end = -LayoutSettings.Spacing;
        for (int i = 0; i < m_itemCount; i++) m_ends[i] = end += LayoutSettings.Spacing + m_heights[i];
        m_totalHeight = end;
    }

    double EndOf(int index) => m_ends[index];

    double TopOf(int index) => m_ends[index] - m_heights[index];

    void UpdateVisibility()
    {
        int first = Math.Min(FirstThatEndsFrom(m_position - ExtraVisibleArea), m_itemCount - 1);
        // One row more than the one that reaches the lower edge. The search may return the row
        // count, hence the limit to the last row.
        int last = Math.Min(FirstThatEndsFrom(m_position + ViewHeight + ExtraVisibleArea) + 1, m_itemCount - 1);
        if ((first, last) == (VisibleIndexRangeStart, VisibleIndexRangeEnd)) return;
        (VisibleIndexRangeStart, VisibleIndexRangeEnd) = (first, last);
        // Backwards, since RemoveAt shifts the later items. Old views are returned before new ones
        // are requested, so a controller that pools them can reuse them at once.
        for (int i = m_visibleItems.Count - 1; i >= 0; i--)
        {
            var item = m_visibleItems[i];
            if (item.Index >= first && item.Index <= last) continue;
            m_visibleItems.RemoveAt(i);
            m_visibleIndices.Remove(item.Index);
            m_controller!.OnItemInvisible(item.Index, item.View);
        }

        for (int index = first; index <= last; index++)
        {
            if (!m_visibleIndices.Add(index)) continue;
            m_controller!.OnItemVisible(index, out object? view, out var rect);
            if (view == null || rect == null) continue;
            var item = new LazyVisibleItem(index, view, rect);
            m_visibleItems.Add(item);
            Place(item);
        }
    }

    /// <summary>
    /// Needs ascending ends. Without an exact match BinarySearch returns the complement of the next
    /// larger entry's index, or of the length if there is none.
    /// </summary>
    int FirstThatEndsFrom(double position)
    {
        int index = Array.BinarySearch(m_ends, position);
        return index < 0 ? ~index : index;
    }

    void UpdatePage()
    {
        // Position 12300 gives page 2 and a content offset of 2300. A row that ends at 12400 is
        // placed at -2400, so its end lies 100 below the viewport's top.
        int page = (int)(m_position / PageSize);
        // Stays set until PlaceViews clears it, even if the page changes again before.
        m_pageDirty |= page != m_page;
        m_page = page;
        ContentRect.AnchoredPosition = ContentRect.AnchoredPosition with { Y = (float)(m_position - page * PageSize) };
    }

    void PlaceViews()
    {
        m_pageDirty = false;
        foreach (var item in m_visibleItems) Place(item);
    }

    /// <summary>Aligns the view's pivot with the lower end of its row.</summary>
    void Place(in LazyVisibleItem item)
    {
        var o = item.ViewTransform.Owner;
        if (o.Parent != ContentRect.Owner) o.SetParent(ContentRect.Owner, keepWorldPlace: false);
        o.LocalPosition = new Vector3(0, (float)(m_page * PageSize - EndOf(item.Index)), 0);
    }

    /// <summary>
    /// Resetting the range to -1 makes the next UpdateVisibility see a change and request views
    /// anew.
    /// </summary>
    void ReturnViews()
    {
        foreach (var item in m_visibleItems) m_controller!.OnItemInvisible(item.Index, item.View);
        m_visibleItems.Clear();
        m_visibleIndices.Clear();
        (VisibleIndexRangeStart, VisibleIndexRangeEnd) = (-1, -1);
    }
}
