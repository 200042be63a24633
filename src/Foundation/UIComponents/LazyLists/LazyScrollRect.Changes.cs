namespace Foundation.UIComponents;

/// <summary>
/// Inserting, removing and resizing rows while the list is shown. The row at the viewport's start keeps its position.
/// </summary>
public partial class LazyScrollRect
{
    /// <param name="startHeight">Asked of the controller unless given.</param>
    /// <param name="spacingMultiplier">Of the spacing behind the row.</param>
    public void InsertItem(int index, double? startHeight = null, double? spacingMultiplier = null)
    {
        // A row that nobody has come near is measured in its turn.
        if (index < 0 || index >= m_rows.MeasuredCount)
        {
            m_rows.Insert(index, null, 1);
            return;
        }

        var (anchor, fraction) = m_rows.RowAt(m_position);
        m_rows.Insert(index, startHeight ?? m_controller!.GetItemHeight(index, Content), spacingMultiplier ?? 1);
        RenumberViews(index, 1);
        ShowAgain(anchor >= index ? anchor + 1 : anchor, fraction);
    }

    public void RemoveItemAt(int index)
    {
        if (index == 0 && m_rows.Count == 1)
        {
            Clear();
            return;
        }

        if (index >= m_rows.MeasuredCount)
        {
            m_rows.RemoveAt(index);
            return;
        }

        var (anchor, fraction) = FindAnchorBeside(index);
        m_rows.RemoveAt(index);
        for (int i = m_visibleItems.Count - 1; i >= 0; i--)
        {
            var item = m_visibleItems[i];
            if (item.Index != index) continue;
            m_visibleItems.RemoveAt(i);
            m_controller!.OnItemInvisible(item.Index, item.View);
        }

        RenumberViews(index, -1);
        ShowAgain(anchor > index ? anchor - 1 : anchor, fraction);
    }

    /// <summary>A row that isn't measured yet stays so.</summary>
    public void SetItemHeight(int index, double height, double? spacingMultiplier = null)
    {
        _ = m_rows[index];
        if (index >= m_rows.MeasuredCount) return;
        var (anchor, fraction) = FindAnchorBeside(index);
        m_rows.SetHeight(index, height, spacingMultiplier);
        ShowAgain(anchor, fraction);
    }

    /// <summary>The row at the beginning of the viewport, or the next one if that is just the one that changes.</summary>
    (int Index, double Fraction) FindAnchorBeside(int changing)
    {
        var anchor = m_rows.RowAt(m_position);
        if (anchor.Index != changing || changing + 1 >= m_rows.MeasuredCount) return anchor;
        return (changing + 1, m_rows.FractionAt(changing + 1, m_position));
    }

    void RenumberViews(int from, int step)
    {
        for (int i = 0; i < m_visibleItems.Count; i++)
        {
            var item = m_visibleItems[i];
            if (item.Index < from) continue;
            m_visibleItems[i] = item with { Index = item.Index + step };
            m_controller!.OnVisibleItemIndexChanged(item.View, item.Index, item.Index + step);
        }
    }

    void ShowAgain(int anchor, double fraction)
    {
        ApplyHeight();
        if (m_rows.Total > ViewHeight) Position = GetItemPosition(Math.Clamp(anchor, 0, m_rows.MeasuredCount - 1), fraction);
        m_visibleRange = (0, -1);
        UpdateVisibility();
        PlaceViews();
    }
}
