/*
 * Wraps the caller's span without copying it, so writes through the indexer change the original
 * cells.
 */
namespace Foundation.Unmanaged;

/// <summary>Shows a span as a grid, row after row.</summary>
public readonly ref struct Span2D<T>
{
    readonly Span<T> m_cells;

    public Span2D(Span<T> cells, int width, int height)
    {
        if (cells.Length != width * height)
            throw new ArgumentException($"Span length {cells.Length} does not match width {width} * height {height}");
        m_cells = cells;
        Width = width;
        Height = height;
    }

    public int Width { get; }

    public int Height { get; }

    public ref T this[int x, int y]
    {
        get
        {
            // The span's own check would miss a wrong x: with width 4, (4, 0) gives index 4, which
            // is the cell (0, 1).
            Guard.InRange<T>(x, Width, "a row of Span2D");
            Guard.InRange<T>(y, Height, "a column of Span2D");
            return ref m_cells[x + y * Width];
        }
    }
}
