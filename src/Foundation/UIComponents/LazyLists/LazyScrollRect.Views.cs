using System.Numerics;

namespace Foundation.UIComponents;

/// <summary>The views of the visible rows.</summary>
public partial class LazyScrollRect
{
    readonly List<LazyVisibleItem> m_visibleItems = new(32);

    /// <summary>The rows that have views, both included; none if the last one comes before the first.</summary>
    (int First, int Last) m_visibleRange = (0, -1);

    public bool IsItemVisible(int index)
    {
        foreach (var item in m_visibleItems)
        {
            if (item.Index == index) return true;
        }

        return false;
    }

    /// <summary>Takes back the views of rows that have left, and asks for those of rows that have come.</summary>
    public void UpdateVisibility()
    {
        if (m_controller == null || m_rows.Count == 0) return;
        MeasureUpTo(m_position + ViewHeight + m_extraVisibleSpace + Math.Max(ViewHeight, m_lazyLookAhead));
        var range = FindVisibleRange();
        if (range == m_visibleRange) return;
        m_visibleRange = range;
        for (int i = m_visibleItems.Count - 1; i >= 0; i--)
        {
            var item = m_visibleItems[i];
            if (item.Index >= range.First && item.Index <= range.Last) continue;
            m_visibleItems.RemoveAt(i);
            m_controller.OnItemInvisible(item.Index, item.View);
        }

        for (int index = range.First; index <= range.Last; index++)
        {
            if (IsItemVisible(index) || m_controller.OnItemVisible(index) is not { } item) continue;
            m_visibleItems.Add(item);
            Place(item);
        }
    }

    /// <summary>A place in a row as a height within the content, seen from the content's pivot.</summary>
    public double GetItemVisualPosition(int index, double itemPercentage)
    {
        double position = GetItemPosition(index, itemPercentage);
        return IsTopDown ? -position : position + Math.Max(ViewHeight - m_rows.Total, 0);
    }

    /// <summary>The rows that cross the ends of the viewport belong to it, and one more beyond.</summary>
    (int First, int Last) FindVisibleRange()
    {
        int last = m_rows.MeasuredCount - 1;
        if (last < 0) return (0, -1);
        int first = Math.Clamp(m_rows.FirstFrom(m_position - m_extraVisibleSpace) - 1, 0, last);
        return (first, Math.Clamp(m_rows.FirstFrom(m_position + ViewHeight + m_extraVisibleSpace), first, last));
    }

    void PlaceViews()
    {
        foreach (var item in m_visibleItems) Place(item);
    }

    void Place(in LazyVisibleItem item)
    {
        var rect = item.ViewTransform;
        if (rect.Owner.Parent != Content.Owner) rect.Owner.SetParent(Content.Owner, keepWorldPlace: false);
        AnchorToStart(rect); // or it would move whenever the content grows
        float x = m_useLocalHorizontalPositionAsBase ? rect.Owner.LocalPosition.X : (m_padding.X - m_padding.Z) / 2;
        double y = GetItemVisualPosition(item.Index, 0);
        if (m_adjustForCustomPivot)
        {
            x += rect.Width * (rect.Pivot.X - 0.5f);
            y += m_rows[item.Index].Height * (rect.Pivot.Y - (IsTopDown ? 1 : 0));
        }

        rect.Owner.LocalPosition = new Vector3(x, (float)y, 0);
    }

    void ReturnViews()
    {
        foreach (var item in m_visibleItems) m_controller?.OnItemInvisible(item.Index, item.View);
        m_visibleItems.Clear();
        m_visibleRange = (0, -1);
    }
}
