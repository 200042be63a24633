using System.Numerics;
using Engine.Objects;

namespace Engine.UI.Layout;

/// <summary>Arranges children in cells of one size, row by row from the upper left.</summary>
public sealed class GridLayout : LayoutGroup
{
    [Authored] public Vector2 CellSize { get; set { if (Set(ref field, value)) SetDirty(); } } = new(100);

    [Authored] public Vector2 Spacing { get; set { if (Set(ref field, value)) SetDirty(); } }

    /// <summary>How many columns there are; 0 for as many as fit.</summary>
    [Authored] public int Columns { get; set { if (Set(ref field, value)) SetDirty(); } }

    /// <summary>How many rows there are; 0 for as many as it takes. Counts only while <see cref="Columns"/> is 0.</summary>
    [Authored] public int Rows { get; set { if (Set(ref field, value)) SetDirty(); } }

    /// <summary>Fills one column after another instead of rows.</summary>
    [Authored] public bool ByColumns { get; set { if (Set(ref field, value)) SetDirty(); } }

    /// <summary>The last child comes first.</summary>
    [Authored] public bool Reverse { get; set { if (Set(ref field, value)) SetDirty(); } }

    /// <summary>A last row that isn't full stands in the middle of the others. Counts only while rows are filled.</summary>
    [Authored] public bool CentersLastRow { get; set { if (Set(ref field, value)) SetDirty(); } }

    protected override LayoutSizes MeasureChildren(Axis axis)
    {
        int count = Children.Length;
        int least, most;
        if (axis == Axis.Horizontal)
        {
            most = Columns > 0 ? Columns : Rows > 0 ? Divide(count, Rows) : (int)MathF.Ceiling(MathF.Sqrt(count));
            least = Columns > 0 || Rows > 0 ? most : 1;
        }
        else
        {
            least = most = Columns == 0 && Rows > 0 ? Rows : Divide(count, ColumnsNow());
        }

        return new(LengthOf(axis, least), LengthOf(axis, most), 0);
    }

    internal override void Place(Axis axis)
    {
        int columns = ColumnsNow(), count = Children.Length;
        int rows = Columns == 0 && Rows > 0 ? Rows : Math.Max(1, Divide(count, columns));
        int used = axis == Axis.Horizontal ? Math.Min(columns, count) : Math.Min(rows, count);
        if (axis == Axis.Horizontal && ByColumns) used = Divide(count, rows);
        if (axis == Axis.Vertical && !ByColumns) used = Divide(count, columns);
        float start = StartOf(axis, LengthOf(axis, used) - PaddingOf(axis));
        float size = CellSize[(int)axis], step = size + Spacing[(int)axis];
        for (int i = 0; i < count; i++)
        {
            var child = Children[Reverse ? count - 1 - i : i];
            int column = ByColumns ? i / rows : i % columns;
            int row = ByColumns ? i % rows : i / columns;
            float indent = CentersLastRow && !ByColumns ? Math.Max(used - (count - row * columns), 0) / 2f : 0;
            Put(child, axis, start + (axis == Axis.Horizontal ? column + indent : row) * step, size);
        }
    }

    int ColumnsNow()
    {
        if (Columns > 0) return Columns;
        if (Rows > 0) return Math.Max(1, Divide(Children.Length, Rows));
        float room = Rect.Width - PaddingOf(Axis.Horizontal) + Spacing.X + 0.001f;
        float step = CellSize.X + Spacing.X;
        return step > 0 ? Math.Max(1, (int)(room / step)) : Math.Max(1, Children.Length);
    }

    float LengthOf(Axis axis, int cells)
    {
        float length = cells * (CellSize[(int)axis] + Spacing[(int)axis]) + PaddingOf(axis);
        return cells > 0 ? length - Spacing[(int)axis] : length;
    }

    static int Divide(int count, int by) => (count + by - 1) / by;
}
