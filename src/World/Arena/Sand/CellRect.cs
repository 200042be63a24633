namespace Core.Gameplay;

/// <summary>A range of grid columns and rows; the upper bounds are exclusive.</summary>
readonly record struct CellRect(int X0, int Z0, int X1, int Z1)
{
    public bool IsEmpty => X1 <= X0 || Z1 <= Z0;

    public CellRect Union(in CellRect other) => IsEmpty ? other : other.IsEmpty ? this
        : new(Math.Min(X0, other.X0), Math.Min(Z0, other.Z0), Math.Max(X1, other.X1), Math.Max(Z1, other.Z1));

    /// <summary>Grown on every side, clamped to a grid of that size.</summary>
    public CellRect Grow(int cells, int columns, int rows) =>
        new(Math.Max(X0 - cells, 0), Math.Max(Z0 - cells, 0), Math.Min(X1 + cells, columns), Math.Min(Z1 + cells, rows));

    /// <summary>Fewer than that many cells lie between the two.</summary>
    public bool Touches(in CellRect other, int gap) =>
        other.X0 - X1 < gap && X0 - other.X1 < gap && other.Z0 - Z1 < gap && Z0 - other.Z1 < gap;
}
