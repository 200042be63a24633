using System.Numerics;
using System.Runtime.InteropServices;
using Engine.Maths;
using Engine.Objects;

namespace Engine.Drawing;

/// <summary>
/// Triangles, clockwise as seen from their front. Meshes can be made and changed at any time; only what changed is written
/// to the graphics card, when the mesh is next drawn.
/// </summary>
public sealed partial class Mesh : EngineObject
{
    readonly List<SubMesh> m_subMeshes = [];
    int[] m_indices = [];
    int m_indexCount;
    Bounds? m_bounds;
    Bounds[] m_partBounds = [];
    int m_partBoundsVersion = -1;

    public Mesh(string name = "") => Name = name;

    public VertexStream<Vector3> Positions { get; } = new(MeshInputs.Position);

    public VertexStream<Vector3> Normals { get; } = new(MeshInputs.Normal);

    public VertexStream<Vector4> Tangents { get; } = new(MeshInputs.Tangent);

    /// <summary>Red in the lowest byte, as <see cref="Color.ToRgba32"/> makes them. Without any all vertices are white.</summary>
    public VertexStream<uint> Colors { get; } = new(MeshInputs.Color);

    public VertexStream<Vector2> Uv { get; } = new(MeshInputs.Uv);

    public VertexStream<Vector2> Uv2 { get; } = new(MeshInputs.Uv2);

    public ReadOnlySpan<int> Indices => m_indices.AsSpan(0, m_indexCount);

    /// <summary>Without any the whole mesh is one.</summary>
    public ReadOnlySpan<SubMesh> SubMeshes => CollectionsMarshal.AsSpan(m_subMeshes);

    public int SubMeshCount => Math.Max(m_subMeshes.Count, 1);

    /// <summary>The vertices' box. Call <see cref="RecalculateBounds"/> after moving them, or set a box that will do.</summary>
    public Bounds Bounds
    {
        get => m_bounds ??= Measure();
        set
        {
            m_bounds = value;
            BoundsVersion++;
        }
    }

    /// <summary>Incremented when the bounds change, so that a cached copy can tell that it is stale.</summary>
    internal int BoundsVersion { get; private set; }

    internal VertexStream<Vector4> Insets { get; } = new(MeshInputs.Inset);

    public void SetIndices(ReadOnlySpan<int> indices)
    {
        if (indices.Length > m_indices.Length) m_indices = new int[indices.Length];
        indices.CopyTo(m_indices);
        m_indexCount = indices.Length;
        m_indicesChanged = true;
    }

    public void SetSubMeshes(params ReadOnlySpan<SubMesh> subMeshes)
    {
        m_subMeshes.Clear();
        m_subMeshes.AddRange(subMeshes);
    }

    public SubMesh GetSubMesh(int index) => m_subMeshes.Count > 0 ? m_subMeshes[index] : new SubMesh(0, m_indexCount);

    /// <summary>The box around one part, by which patterns are laid out.</summary>
    internal Bounds BoundsOf(int subMesh)
    {
        if (m_subMeshes.Count < 2 || Positions.Count == 0) return Bounds;
        if (m_partBoundsVersion != BoundsVersion || m_partBounds.Length != m_subMeshes.Count)
        {
            m_partBoundsVersion = BoundsVersion;
            m_partBounds = new Bounds[m_subMeshes.Count];
            for (int i = 0; i < m_partBounds.Length; i++) m_partBounds[i] = Measure(m_subMeshes[i]);
        }

        return m_partBounds[subMesh];
    }

    public void RecalculateBounds() => Bounds = Measure();

    /// <summary>Gives each vertex the mean direction of the triangles that share it, larger ones counting more.</summary>
    public void RecalculateNormals()
    {
        Normals.Resize(Positions.Count);
        var positions = Positions.Items;
        var normals = Normals.Edit(0, positions.Length);
        normals.Clear();
        var indices = Indices;
        for (int i = 0; i + 2 < indices.Length; i += 3)
        {
            var (a, b, c) = (indices[i], indices[i + 1], indices[i + 2]);
            var normal = Vector3.Cross(positions[b] - positions[a], positions[c] - positions[a]);
            normals[a] += normal;
            normals[b] += normal;
            normals[c] += normal;
        }

        foreach (ref var normal in normals) normal = normal.LengthSquared() > 0 ? Vector3.Normalize(normal) : Vector3.UnitY;
    }

    /// <summary>Another mesh with the same content, to be changed on its own.</summary>
    public Mesh Copy()
    {
        var copy = new Mesh(Name);
        copy.Positions.Set(Positions.Items);
        copy.Normals.Set(Normals.Items);
        copy.Tangents.Set(Tangents.Items);
        copy.Colors.Set(Colors.Items);
        copy.Uv.Set(Uv.Items);
        copy.Uv2.Set(Uv2.Items);
        copy.Insets.Set(Insets.Items);
        copy.SetIndices(Indices);
        copy.SetSubMeshes(SubMeshes);
        copy.m_bounds = m_bounds;
        return copy;
    }

    /// <summary>Empties the mesh, to be filled anew.</summary>
    public void Clear()
    {
        m_ownStreams = null;
        foreach (var stream in (ReadOnlySpan<VertexStream<Vector3>>)[Positions, Normals]) stream.Resize(0);
        foreach (var stream in (ReadOnlySpan<VertexStream<Vector2>>)[Uv, Uv2]) stream.Resize(0);
        foreach (var stream in (ReadOnlySpan<VertexStream<Vector4>>)[Tangents, Insets]) stream.Resize(0);
        Colors.Resize(0);
        m_subMeshes.Clear();
        SetIndices([]);
    }

    Bounds Measure(SubMesh part)
    {
        var bounds = Bounds.Empty;
        foreach (int index in Indices.Slice(part.FirstIndex, part.IndexCount)) bounds = bounds.Union(Positions.Items[index]);
        return bounds;
    }

    Bounds Measure()
    {
        if (Positions.Count == 0) return default;
        var bounds = Bounds.Empty;
        foreach (var position in Positions.Items) bounds = bounds.Union(position);
        return bounds;
    }
}
