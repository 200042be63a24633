using System.Numerics;
using System.Runtime.InteropServices;
using Engine.Maths;
using Engine.Objects;

namespace Engine.Drawing;

/// <summary>
/// Triangles, clockwise as seen from their front. Meshes can be made and changed at any time; only what changed is written
/// to the graphics card, when the mesh is next drawn.
/// </summary>
public sealed class Mesh : EngineObject
{
    const int MaxShortIndex = ushort.MaxValue;

    static readonly VertexAttribute[] s_instanceLayout = new VertexAttribute[3 + MeshInputs.PropertyCount];
    static ushort[] s_shortIndices = [];

    readonly List<SubMesh> m_subMeshes = [];

    /// <summary>
    /// One for each buffer of instances, since software OpenGL compiles all shaders anew for a vertex array that changes often.
    /// </summary>
    readonly List<(GpuBuffer Instances, VertexArray Vertices)> m_arrays = [];

    int[] m_indices = [];
    int m_indexCount;
    Bounds? m_bounds;
    Bounds[] m_partBounds = [];
    int m_partBoundsVersion = -1;
    VertexStream[]? m_ownStreams;
    VertexStream[] m_streams = [];
    GpuBuffer?[] m_buffers = [];
    GpuBuffer? m_indexBuffer;
    VertexArray? m_vertices;
    bool m_hasShortIndices;
    int m_firstInstance;
    bool m_indicesChanged;
    int m_streamMask;
    Mesh? m_coarse;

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

    /// <summary>
    /// Makes a mesh with fewer triangles and the same sub-meshes, for slow machines. Only meshes that are made from a description have
    /// one.
    /// </summary>
    internal Func<Mesh>? BuildCoarse { get; set; }

    /// <summary>Built when it is first drawn; the mesh itself if there is no coarser one.</summary>
    internal Mesh Coarse
    {
        get
        {
            if (BuildCoarse == null) return this;
            if (m_coarse != null) return m_coarse;
            m_coarse = BuildCoarse();

            // Patterns are laid out by the boxes, and must not jump when one mesh takes the place of the other.
            m_coarse.Bounds = Bounds;
            m_coarse.m_partBounds = [.. Enumerable.Range(0, m_subMeshes.Count).Select(BoundsOf)];
            m_coarse.m_partBoundsVersion = m_coarse.BoundsVersion;
            return m_coarse;
        }
    }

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

    /// <summary>
    /// Draws vertices of one's own layout in place of the usual streams. Their box can't be measured: set <see cref="Bounds"/>.
    /// </summary>
    public void UseStreams(params VertexStream[] streams)
    {
        m_ownStreams = streams;
        m_streamMask = 0;
    }

    /// <summary>The one of <see cref="UseStreams"/> that holds such vertices.</summary>
    public VertexStream<T> GetStream<T>() where T : unmanaged
    {
        foreach (var stream in m_ownStreams ?? [])
        {
            if (stream is VertexStream<T> found) return found;
        }

        throw new InvalidOperationException($"The mesh {Name} has no stream of {typeof(T).Name}.");
    }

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

    /// <summary>Binds the vertices for drawing instances from the given buffer.</summary>
    internal void Bind(GraphicsDevice device, GpuBuffer instances, int instanceSize, int firstInstance)
    {
        Upload(device);
        m_vertices = FindArray(instances) ?? CreateArray(device, instances, instanceSize);
        m_vertices.HasShortIndices = m_hasShortIndices;
        m_firstInstance = device.StartsAtInstance ? firstInstance : 0;
        if (!device.StartsAtInstance)
            m_vertices.Attach(instances, instanceSize, perInstance: true, InstanceLayout(firstInstance * instanceSize));

        // Attributes that the mesh lacks must not keep the previous mesh's values.
        SetMissing(device, MeshInputs.Normal, Vector4.UnitY);
        SetMissing(device, MeshInputs.Color, Vector4.One);
        SetMissing(device, MeshInputs.Uv, Vector4.Zero);
        SetMissing(device, MeshInputs.Inset, Vector4.Zero);
    }

    internal void DrawInstances(GraphicsDevice device, in SubMesh part, int count) =>
        device.DrawIndexed(m_vertices!, part.FirstIndex, part.IndexCount, count, m_firstInstance);

    internal override void TearDown()
    {
        Free();
        if (m_coarse != null) m_coarse.DestroyNow();
        base.TearDown();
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

    void SetMissing(GraphicsDevice device, in VertexAttribute input, Vector4 value)
    {
        if ((m_streamMask & 1 << input.Location) == 0) device.SetMissing(input, value);
    }

    VertexArray? FindArray(GpuBuffer instances)
    {
        foreach (var (known, vertices) in m_arrays)
        {
            if (known == instances) return vertices;
        }

        return null;
    }

    VertexArray CreateArray(GraphicsDevice device, GpuBuffer instances, int instanceSize)
    {
        var vertices = new VertexArray(device);
        for (int i = 0; i < m_streams.Length; i++)
            vertices.Attach(m_buffers[i]!, m_streams[i].ElementSize, perInstance: false, m_streams[i].Attributes);
        vertices.Attach(instances, instanceSize, perInstance: true, InstanceLayout(0));
        vertices.AttachIndices(m_indexBuffer!);
        m_arrays.Add((instances, vertices));
        return vertices;
    }

    static ReadOnlySpan<VertexAttribute> InstanceLayout(int offset)
    {
        for (int i = 0; i < s_instanceLayout.Length; i++)
            s_instanceLayout[i] = new VertexAttribute(MeshInputs.FirstPlace + i, 4, offset + i * 16);
        return s_instanceLayout;
    }

    void Upload(GraphicsDevice device)
    {
        int mask = StreamMask();
        if (m_indexBuffer == null || mask != m_streamMask) Create(device, mask);
        for (int i = 0; i < m_streams.Length; i++) m_streams[i].Upload(m_buffers[i]!);
        bool fitsShort = m_streams.Length == 0 || m_streams[0].Count <= MaxShortIndex;
        if (!m_indicesChanged && fitsShort == m_hasShortIndices) return;

        m_indicesChanged = false;
        m_hasShortIndices = fitsShort;
        if (fitsShort) m_indexBuffer!.Fill(Shorten(Indices));
        else m_indexBuffer!.Fill(Indices);
    }

    /// <summary>The inputs that the mesh has, as bits by their locations.</summary>
    internal int StreamMask()
    {
        if (m_ownStreams != null)
        {
            int mask = 0;
            foreach (var stream in m_ownStreams) mask |= MaskOf(stream);
            return mask;
        }

        return MaskOf(Positions) | MaskOf(Normals) | MaskOf(Tangents) | MaskOf(Colors)
            | MaskOf(Uv) | MaskOf(Uv2) | MaskOf(Insets);
    }

    static int MaskOf(VertexStream stream)
    {
        int mask = 0;
        if (stream.Count == 0) return 0;
        foreach (var attribute in stream.Attributes) mask |= 1 << attribute.Location;
        return mask;
    }

    void Create(GraphicsDevice device, int mask)
    {
        Free();
        m_streamMask = mask;
        m_streams = m_ownStreams
            ?? [.. new VertexStream[] { Positions, Normals, Tangents, Colors, Uv, Uv2, Insets }.Where(static s => s.Count > 0)];
        m_buffers = new GpuBuffer[m_streams.Length];
        for (int i = 0; i < m_streams.Length; i++)
        {
            m_streams[i].Forget();
            m_buffers[i] = new GpuBuffer(device);
        }

        m_indexBuffer = new GpuBuffer(device);
        m_indicesChanged = true;
    }

    void Free()
    {
        foreach (var (_, vertices) in m_arrays) vertices.Dispose();
        m_arrays.Clear();
        m_indexBuffer?.Dispose();
        foreach (var buffer in m_buffers) buffer?.Dispose();
        (m_vertices, m_indexBuffer, m_buffers) = (null, null, []);
    }

    static ReadOnlySpan<ushort> Shorten(ReadOnlySpan<int> indices)
    {
        if (s_shortIndices.Length < indices.Length) s_shortIndices = new ushort[indices.Length];
        for (int i = 0; i < indices.Length; i++) s_shortIndices[i] = (ushort)indices[i];
        return s_shortIndices.AsSpan(0, indices.Length);
    }
}
