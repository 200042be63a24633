using System.Numerics;
using Engine.Objects;

namespace Engine.UI.Layout;

/// <summary>Arranges children in cells of one size, row by row from the upper left.</summary>
public sealed class GridLayout : LayoutGroup
{
    Vector2 m_cellSize = new(100);
    Vector2 m_spacing;
    int m_columns, m_rows;
    bool m_byColumns, m_reverse, m_centersLastRow;

    [Authored] public Vector2 CellSize { get => m_cellSize; set => Change(ref m_cellSize, value); }

    [Authored] public Vector2 Spacing { get => m_spacing; set => Change(ref m_spacing, value); }

    /// <summary>How many columns there are; 0 for as many as fit.</summary>
    [Authored] public int Columns { get => m_columns; set => Change(ref m_columns, value); }

    /// <summary>How many rows there are; 0 for as many as it takes. Counts only while <see cref="Columns"/> is 0.</summary>
    [Authored] public int Rows { get => m_rows; set => Change(ref m_rows, value); }

    /// <summary>Fills one column after another instead of rows.</summary>
    [Authored] public bool ByColumns { get => m_byColumns; set => Change(ref m_byColumns, value); }

    /// <summary>The last child comes first.</summary>
    [Authored] public bool Reverse { get => m_reverse; set => Change(ref m_reverse, value); }

    /// <summary>A last row that isn't full stands in the middle of the others. Counts only while rows are filled.</summary>
    [Authored] public bool CentersLastRow { get => m_centersLastRow; set => Change(ref m_centersLastRow, value); }

    protected override LayoutSizes MeasureChildren(Axis axis)
    {
        int count = Children.Length;
        int least, most;
        if (axis == Axis.Horizontal)
        {
            most = m_columns > 0 ? m_columns : m_rows > 0 ? Divide(count, m_rows) : (int)MathF.Ceiling(MathF.Sqrt(count));
            least = m_columns > 0 || m_rows > 0 ? most : 1;
        }
        else
        {
            least = most = m_columns == 0 && m_rows > 0 ? m_rows : Divide(count, ColumnsNow());
        }

        return new(LengthOf(axis, least), LengthOf(axis, most), 0);
    }

    internal override void Place(Axis axis)
    {
        int columns = ColumnsNow(), count = Children.Length;
        int rows = m_columns == 0 && m_rows > 0 ? m_rows : Math.Max(1, Divide(count, columns));
        int used = axis == Axis.Horizontal ? Math.Min(columns, count) : Math.Min(rows, count);
        if (axis == Axis.Horizontal && m_byColumns) used = Divide(count, rows);
        if (axis == Axis.Vertical && !m_byColumns) used = Divide(count, columns);
        float start = StartOf(axis, LengthOf(axis, used) - PaddingOf(axis));
        float size = m_cellSize[(int)axis], step = size + m_spacing[(int)axis];
        for (int i = 0; i < count; i++)
        {
            var child = Children[m_reverse ? count - 1 - i : i];
            int column = m_byColumns ? i / rows : i % columns;
            int row = m_byColumns ? i % rows : i / columns;
            float indent = m_centersLastRow && !m_byColumns ? Math.Max(used - (count - row * columns), 0) / 2f : 0;
            Put(child, axis, start + (axis == Axis.Horizontal ? column + indent : row) * step, size);
        }
    }

    int ColumnsNow()
    {
        if (m_columns > 0) return m_columns;
        if (m_rows > 0) return Math.Max(1, Divide(Children.Length, m_rows));
        float room = Rect.Width - PaddingOf(Axis.Horizontal) + m_spacing.X + 0.001f;
        float step = m_cellSize.X + m_spacing.X;
        return step > 0 ? Math.Max(1, (int)(room / step)) : Math.Max(1, Children.Length);
    }

    float LengthOf(Axis axis, int cells)
    {
        float length = cells * (m_cellSize[(int)axis] + m_spacing[(int)axis]) + PaddingOf(axis);
        return cells > 0 ? length - m_spacing[(int)axis] : length;
    }

    static int Divide(int count, int by) => (count + by - 1) / by;
}
