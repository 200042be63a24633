using System.Numerics;
using System.Runtime.InteropServices;
using Engine.Drawing;
using Engine.Maths;

namespace Core.Gameplay;

/// <summary>
/// The height field of sand and its mesh. What shapes the sand adds to it and takes away from it; only rows that changed are
/// uploaded to the GPU.
/// </summary>
sealed class SandField
{
    const float BoundsPadding = 4;

    /// <summary>Cells whose height has changed since the last <see cref="Resurface"/>.</summary>
    readonly List<CellRect> m_dirty = new(16);

    readonly Mesh m_mesh;
    readonly VertexStream<HalfNormal> m_normals = new(MeshInputs.HalfNormal);
    readonly Vector4 m_outerBounds;

    /// <summary>The sum of all that shapes the sand, above the floor, row by row.</summary>
    readonly float[] m_raw;

    float m_floorHeight;

    /// <param name="mesh">The one to fill.</param>
    /// <param name="coreCenter">Of the deformable part, along world x and z.</param>
    /// <param name="coreHalfSize">Of the deformable part.</param>
    /// <param name="cell">Its cell size.</param>
    /// <param name="outerBounds">Lowest x and z, highest x and z of the whole mesh.</param>
    /// <param name="outerCell">The cell size beyond the deformable part.</param>
    public SandField(
        Mesh mesh, Vector2 coreCenter, Vector2 coreHalfSize, float cell, Vector4 outerBounds, float outerCell, float floorHeight)
    {
        (m_mesh, m_outerBounds) = (mesh, outerBounds);
        Columns = Dense(coreCenter.X, coreHalfSize.X, outerBounds.X, outerBounds.Z, cell);
        Rows = Dense(coreCenter.Y, coreHalfSize.Y, outerBounds.Y, outerBounds.W, cell);
        m_raw = new float[Columns.Length * Rows.Length];
        var layout = new SandMeshBuilder(Columns, Rows, floorHeight, cell, outerCell, outerBounds);
        mesh.Positions.Set(CollectionsMarshal.AsSpan(layout.Positions));
        m_normals.Resize(layout.Positions.Count);
        mesh.UseStreams(mesh.Positions, m_normals);
        mesh.SetIndices(CollectionsMarshal.AsSpan(layout.Indices));
        LevelOut(floorHeight);
    }

    /// <summary>Radius of the smoothing filter, in cells.</summary>
    public int Smoothing { get; init; }

    /// <summary>Soft limits of the height.</summary>
    public float MaxRise { get; init; }

    /// <inheritdoc cref="MaxRise"/>
    public float MaxDepth { get; init; }

    /// <summary>The places of the deformable part's columns along x.</summary>
    public float[] Columns { get; }

    /// <summary>The places of its rows along z.</summary>
    public float[] Rows { get; }

    /// <summary>The displayed height of the sand, at the nearest vertex of the deformable part.</summary>
    public float HeightAt(float x, float z) =>
        m_mesh.Positions.Items[Nearest(Rows, z) * Columns.Length + Nearest(Columns, x)].Y;

    public static int Nearest(float[] lines, float place) =>
        Math.Clamp((int)MathF.Round((place - lines[0]) / (lines[1] - lines[0])), 0, lines.Length - 1);

    /// <summary>Index of the first grid line at or beyond a coordinate.</summary>
    public static int First(float[] lines, float place) =>
        Array.BinarySearch(lines, place) is var index && index < 0 ? ~index : index;

    /// <summary>Lays all sand flat at the height of the floor.</summary>
    public void LevelOut(float floorHeight)
    {
        m_floorHeight = floorHeight;
        Array.Clear(m_raw);
        foreach (ref var vertex in m_mesh.Positions.Edit(0, m_normals.Count)) vertex.Y = floorHeight;
        m_normals.Edit(0, m_normals.Count).Fill(new HalfNormal(Vector3.UnitY));
        m_mesh.Bounds = new Bounds(
            new Vector3(m_outerBounds.X, floorHeight - BoundsPadding, m_outerBounds.Y),
            new Vector3(m_outerBounds.Z, floorHeight + BoundsPadding, m_outerBounds.W));
    }

    /// <summary>The cells that a rectangle covers.</summary>
    public CellRect CellsIn(Vector2 min, Vector2 max)
    {
        const float Slack = 0.0001f;
        return new CellRect(
            First(Columns, min.X - Slack), First(Rows, min.Y - Slack), First(Columns, max.X + Slack), First(Rows, max.Y + Slack));
    }

    /// <summary>Adds a stamp's shape, or takes it away if the scale is negative.</summary>
    public void Add(SandTerrain.Stamp stamp, Vector2 center, in CellRect cells, float scale)
    {
        for (int z = cells.Z0; z < cells.Z1; z++)
        {
            for (int x = cells.X0; x < cells.X1; x++)
                m_raw[z * Columns.Length + x] += scale * stamp.ShapeAt(new Vector2(Columns[x], Rows[z]) - center);
        }
    }

    public void MarkDirty(in CellRect cells)
    {
        if (!cells.IsEmpty) m_dirty.Add(cells);
    }

    /// <summary>Brings the mesh up to date.</summary>
    public void Resurface()
    {
        MergeTouching(gap: 2 * (Smoothing + 1));
        foreach (var rect in m_dirty)
        {
            var widened = rect.Grow(Math.Max(Smoothing, 0), Columns.Length, Rows.Length);
            WriteHeights(widened);
            WriteNormals(widened.Grow(1, Columns.Length, Rows.Length));
        }

        m_dirty.Clear();
    }

    public void Destroy() => m_mesh.Destroy();

    static float[] Dense(float center, float half, float min, float max, float cell)
    {
        float start = Math.Clamp(center - half, min, max), span = Math.Clamp(center + half, start, max) - start;
        int cells = Math.Max(1, (int)MathF.Round(span / cell));
        return [.. Enumerable.Range(0, cells + 1).Select(i => start + span * i / cells)];
    }

    void MergeTouching(int gap)
    {
        for (int i = 1; i < m_dirty.Count; i++)
        {
            for (int k = 0; k < i; k++)
            {
                if (!m_dirty[i].Touches(m_dirty[k], gap)) continue;

                // The union may touch what neither of the two did, so the search begins again.
                m_dirty[i] = m_dirty[i].Union(m_dirty[k]);
                m_dirty.RemoveAt(k);
                (i, k) = (i - 1, -1);
            }
        }
    }

    void WriteHeights(in CellRect rect)
    {
        for (int z = rect.Z0; z < rect.Z1; z++)
        {
            var row = m_mesh.Positions.Edit(z * Columns.Length, Columns.Length);
            for (int x = rect.X0; x < rect.X1; x++)
            {
                float rise = Smoothing < 1 ? m_raw[z * Columns.Length + x] : MeanAround(x, z);
                float limit = rise > 0 ? MaxRise : MaxDepth;
                row[x].Y = m_floorHeight + (limit > 0 ? limit * MathF.Tanh(rise / limit) : 0);
            }
        }
    }

    float MeanAround(int column, int row)
    {
        var box = new CellRect(column, row, column + 1, row + 1).Grow(Smoothing, Columns.Length, Rows.Length);
        float sum = 0;
        for (int z = box.Z0; z < box.Z1; z++)
        {
            for (int x = box.X0; x < box.X1; x++) sum += m_raw[z * Columns.Length + x];
        }

        return sum / ((box.X1 - box.X0) * (box.Z1 - box.Z0));
    }

    void WriteNormals(in CellRect rect)
    {
        var vertices = m_mesh.Positions.Items;
        int columns = Columns.Length;
        for (int z = rect.Z0; z < rect.Z1; z++)
        {
            var row = m_normals.Edit(z * columns, columns);
            int south = Math.Max(z - 1, 0) * columns, north = Math.Min(z + 1, Rows.Length - 1) * columns;
            for (int x = rect.X0; x < rect.X1; x++)
            {
                var across = vertices[z * columns + Math.Min(x + 1, columns - 1)] - vertices[z * columns + Math.Max(x - 1, 0)];
                var along = vertices[north + x] - vertices[south + x];
                var normal = new Vector3(-across.Y / MathF.Max(across.X, 0.0001f), 1, -along.Y / MathF.Max(along.Z, 0.0001f));
                row[x] = new HalfNormal(Vector3.Normalize(normal));
            }
        }
    }

    readonly record struct HalfNormal(Half X, Half Y, Half Z, Half W)
    {
        public HalfNormal(Vector3 normal) : this((Half)normal.X, (Half)normal.Y, (Half)normal.Z, Half.Zero) { }
    }
}
