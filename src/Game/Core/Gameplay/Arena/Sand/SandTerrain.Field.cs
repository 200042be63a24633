using System.Numerics;
using System.Runtime.InteropServices;
using Engine.Drawing;
using Engine.Maths;

namespace Core.Gameplay;

/// <summary>The height field and its mesh. Only rows that changed are uploaded to the GPU.</summary>
public sealed partial class SandTerrain
{
    const float BoundsPadding = 4;

    /// <summary>Half size and centre of the deformable part, along world x and z.</summary>
    [Authored] Vector2 m_coreHalfSize = new(9.5f, 20.5f), m_coreCenter = new(0, 7.5f);

    [Authored] float m_coreCell = 0.15f;

    /// <summary>Multiplies the cell size when drawing has to be cheap.</summary>
    [Authored] float m_leanCellScale = 1;

    /// <summary>Bounds of the whole mesh: lowest x and z, highest x and z.</summary>
    [Authored] Vector4 m_outerBounds = new(-80, -24, 80, 95);

    [Authored] float m_outerCell = 6;

    /// <summary>Radius of the smoothing filter, in cells.</summary>
    [Authored] int m_smoothing = 1;

    /// <summary>Soft limits of the height, however many stamps overlap.</summary>
    [Authored] float m_maxRise = 0.6f, m_maxDepth = 0.7f;

    readonly List<CellRect> m_dirty = new(16);

    /// <summary>The places of the core's columns and rows.</summary>
    float[] m_xs = [], m_zs = [];

    /// <summary>The sum of all stamps above the floor, row by row.</summary>
    float[] m_raw = [];

    Mesh m_mesh = null!;
    VertexStream<HalfNormal> m_normals = null!;

    float Cell => MathF.Max(m_coreCell * (DrawQuality.Current.IsLean ? m_leanCellScale : 1), 0.05f);

    /// <summary>The displayed height of the sand, at the nearest vertex of the core.</summary>
    public float HeightAt(float x, float z) => m_mesh.Positions.Items[Nearest(m_zs, z) * m_xs.Length + Nearest(m_xs, x)].Y;

    static int Nearest(float[] lines, float place) =>
        Math.Clamp((int)MathF.Round((place - lines[0]) / (lines[1] - lines[0])), 0, lines.Length - 1);

    void BuildGrid()
    {
        m_xs = Dense(m_coreCenter.X, m_coreHalfSize.X, m_outerBounds.X, m_outerBounds.Z);
        m_zs = Dense(m_coreCenter.Y, m_coreHalfSize.Y, m_outerBounds.Y, m_outerBounds.W);
        m_raw = new float[m_xs.Length * m_zs.Length];
    }

    float[] Dense(float center, float half, float min, float max)
    {
        float start = Math.Clamp(center - half, min, max), span = Math.Clamp(center + half, start, max) - start;
        int cells = Math.Max(1, (int)MathF.Round(span / Cell));
        return [.. Enumerable.Range(0, cells + 1).Select(i => start + span * i / cells)];
    }

    void BuildMesh(Mesh mesh)
    {
        var layout = new SandMeshBuilder(m_xs, m_zs, FloorHeight, Cell, m_outerCell, m_outerBounds);
        (m_mesh, m_normals) = (mesh, new VertexStream<HalfNormal>(MeshInputs.HalfNormal));
        mesh.Positions.Set(CollectionsMarshal.AsSpan(layout.Positions));
        m_normals.Resize(layout.Positions.Count);
        mesh.UseStreams(mesh.Positions, m_normals);
        mesh.SetIndices(CollectionsMarshal.AsSpan(layout.Indices));
        LevelOut();
    }

    /// <summary>Lays all sand flat at the height of the floor.</summary>
    void LevelOut()
    {
        Array.Clear(m_raw);
        foreach (ref var vertex in m_mesh.Positions.Edit(0, m_normals.Count)) vertex.Y = FloorHeight;
        m_normals.Edit(0, m_normals.Count).Fill(new HalfNormal(Vector3.UnitY));
        m_mesh.Bounds = new Bounds(
            new Vector3(m_outerBounds.X, FloorHeight - BoundsPadding, m_outerBounds.Y),
            new Vector3(m_outerBounds.Z, FloorHeight + BoundsPadding, m_outerBounds.W));
    }

    void ResurfaceDirty()
    {
        MergeTouching(gap: 2 * (m_smoothing + 1));
        foreach (var rect in m_dirty)
        {
            var widened = rect.Grow(Math.Max(m_smoothing, 0), m_xs.Length, m_zs.Length);
            WriteHeights(widened);
            WriteNormals(widened.Grow(1, m_xs.Length, m_zs.Length));
        }

        m_dirty.Clear();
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
            var row = m_mesh.Positions.Edit(z * m_xs.Length, m_xs.Length);
            for (int x = rect.X0; x < rect.X1; x++)
            {
                float rise = m_smoothing < 1 ? m_raw[z * m_xs.Length + x] : MeanAround(x, z);
                float limit = rise > 0 ? m_maxRise : m_maxDepth;
                row[x].Y = FloorHeight + (limit > 0 ? limit * MathF.Tanh(rise / limit) : 0);
            }
        }
    }

    float MeanAround(int column, int row)
    {
        var box = new CellRect(column, row, column + 1, row + 1).Grow(m_smoothing, m_xs.Length, m_zs.Length);
        float sum = 0;
        for (int z = box.Z0; z < box.Z1; z++)
        {
            for (int x = box.X0; x < box.X1; x++) sum += m_raw[z * m_xs.Length + x];
        }

        return sum / ((box.X1 - box.X0) * (box.Z1 - box.Z0));
    }

    void WriteNormals(in CellRect rect)
    {
        var vertices = m_mesh.Positions.Items;
        int columns = m_xs.Length;
        for (int z = rect.Z0; z < rect.Z1; z++)
        {
            var row = m_normals.Edit(z * columns, columns);
            int south = Math.Max(z - 1, 0) * columns, north = Math.Min(z + 1, m_zs.Length - 1) * columns;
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
