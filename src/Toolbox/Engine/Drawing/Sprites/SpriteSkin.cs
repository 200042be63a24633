using System.Numerics;

namespace Engine.Drawing;

/// <summary>
/// Bends the sprite of the renderer beside it with bones, wherever a canvas shows it. The sprite becomes a grid for that.
/// </summary>
public sealed class SpriteSkin : Skin
{
    Vector3[] m_vertices = [];

    /// <summary>Cells of the grid; more make a bend rounder.</summary>
    [Authored] public int Columns { get; set; } = 6;

    /// <inheritdoc cref="Columns"/>
    [Authored] public int Rows { get; set; } = 6;

    private protected override Vector3 Axes => new(1, 1, 0);

    /// <summary>Where a vertex of the grid lies in the picture, from (0, 0) at the lower left to (1, 1).</summary>
    public Vector2 ShareOf(int vertex) => new((float)(vertex % (Columns + 1)) / Columns, (float)(vertex / (Columns + 1)) / Rows);

    /// <summary>The vertices of a cell: lower left, upper left, upper right, lower right.</summary>
    public (int, int, int, int) CornersOf(int cell)
    {
        int lower = cell + cell / Columns, upper = lower + Columns + 1;
        return (lower, upper, upper + 1, lower + 1);
    }

    /// <summary>The grid in the present pose, row by row in the object's own space; good until the next call.</summary>
    /// <returns>Empty if the sprite can't be bent.</returns>
    internal ReadOnlySpan<Vector3> Deform(Sprite sprite)
    {
        if (Columns < 1 || Rows < 1 || !TryReadPoses()) return [];
        int count = (Columns + 1) * (Rows + 1);
        if (m_vertices.Length != count) m_vertices = new Vector3[count];
        for (int i = 0; i < count; i++)
        {
            var rest = new Vector3((ShareOf(i) - sprite.Pivot) * sprite.Size, 0);
            m_vertices[i] = Vector3.Transform(rest, PoseAt(rest));
        }

        return m_vertices;
    }
}
