/*
 * Measuring asks for exactly the room that the cells, their spacing and the padding take; placing
 * then puts each child at its row and column in the cell's size. Columns is set from outside,
 * while the number of rows follows from the children collected before the horizontal measuring.
 * Both passes get their lengths from LengthOf, so they agree.
 */
using System.Numerics;
using Engine.Objects;

namespace Engine.UI.Layout;

/// <summary>Arranges children in cells of one size, row by row from the upper left.</summary>
public sealed class GridLayout : LayoutGroup
{
    [Authored] public Vector2 CellSize { get; set { if (Set(ref field, value)) SetDirty(); } } = new(100);

    [Authored] public Vector2 Spacing { get; set { if (Set(ref field, value)) SetDirty(); } }

    [Authored] public int Columns { get; set { if (Set(ref field, value)) SetDirty(); } } = 1;

    /// <summary>A last row that isn't full stands in the middle of the others.</summary>
    [Authored] public bool CentersLastRow { get; set { if (Set(ref field, value)) SetDirty(); } }

    int Rows => (Children.Length + Columns - 1) / Columns;

    protected override LayoutSizes MeasureChildren(Axis axis)
    {
        float length = LengthOf(axis, axis == Axis.Horizontal ? Columns : Rows);
        return new(length, length);
    }

    internal override void Place(Axis axis)
    {
        int count = Children.Length, used = axis == Axis.Horizontal ? Math.Min(Columns, count) : Rows;
        // LengthOf includes the padding, but StartOf expects the length without it.
        float start = StartOf(axis, LengthOf(axis, used) - PaddingOf(axis));
        float size = CellSize[(int)axis], step = size + Spacing[(int)axis];
        for (int i = 0; i < count; i++)
        {
            var (row, column) = Math.DivRem(i, Columns);
            // With 5 children in 3 columns the last row holds 2, so it moves by (3 - 2) / 2 = 0.5
            // steps; for full rows the maximum gives 0.
            float indent = CentersLastRow ? Math.Max(used - (count - row * Columns), 0) / 2f : 0;
            Put(Children[i], axis, start + (axis == Axis.Horizontal ? column + indent : row) * step, size);
        }
    }

    float LengthOf(Axis axis, int cells)
    {
        float length = cells * (CellSize[(int)axis] + Spacing[(int)axis]) + PaddingOf(axis);
        // There is one gap fewer than cells; without cells only the padding remains.
        return cells > 0 ? length - Spacing[(int)axis] : length;
    }
}
