/*
 * Keeps a mesh's vertices and indices in buffers on the graphics card and draws them instanced.
 * Bind uploads first: if the streams that hold vertices are not those the buffers were made for,
 * Create replaces the buffers and the vertex array, after which the streams and indices are
 * written. DrawInstances uses the vertex array that Bind prepared, so Bind has to come first. The
 * static arrays are scratch space shared between meshes, so a span from one holds only until its
 * next use.
 */
using System.Numerics;

namespace Engine.Drawing;

/// <summary>The mesh on the graphics card.</summary>
public sealed partial class Mesh
{
    const int MaxShortIndex = ushort.MaxValue;

    VertexStream[]? m_ownStreams;
    VertexStream[] m_streams = [];
    GpuBuffer?[] m_buffers = [];
    GpuBuffer? m_indexBuffer;
    VertexArray? m_vertices;
    bool m_indicesChanged;
    int m_streamMask;

    /// <summary>
    /// Draws vertices of one's own layout in place of the usual streams. Their box can't be measured: set <see cref="Bounds"/>.
    /// </summary>
    public void UseStreams(params VertexStream[] streams)
    {
        m_ownStreams = streams;
        // Streams with vertices have a mask other than 0, so the next Upload makes new buffers
        // even if the locations are the same as before.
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

    /// <summary>Binds the vertices for drawing instances from the given buffer.</summary>
    internal void Bind(GraphicsDevice device, GpuBuffer instances, int instanceSize, int firstInstance)
    {
        Upload(device);
        device.Bind(m_vertices!);
        // Attached again at each call, because the draw call takes no first instance: instance 10
        // of 128 bytes each starts at byte 1280.
        m_vertices!.Attach(instances, instanceSize, perInstance: true, InstanceLayout(firstInstance * instanceSize));

        // Attributes that the mesh lacks must not keep the previous mesh's values.
        SetMissing(device, MeshInputs.Normal, Vector4.UnitY);
        SetMissing(device, MeshInputs.Color, Vector4.One);
        SetMissing(device, MeshInputs.Uv, Vector4.Zero);
        SetMissing(device, MeshInputs.Inset, Vector4.Zero);
    }

    void SetMissing(GraphicsDevice device, in VertexAttribute input, Vector4 value)
    {
        if ((m_streamMask & 1 << input.Location) == 0) device.SetMissing(input, value);
    }

    internal void DrawInstances(GraphicsDevice device, in SubMesh part, int count) =>
        device.DrawIndexed(m_vertices!, part.FirstIndex, part.IndexCount, count);

    internal override void TearDown()
    {
        if (GraphicsDevice.Current != null) Free();
        // Reads the field, since the property would build a coarse mesh only to destroy it.
        if (m_coarse != null) m_coarse.DestroyNow();
        base.TearDown();
    }

    static ReadOnlySpan<VertexAttribute> InstanceLayout(int offset)
    {
        // Eight inputs of four floats, 16 bytes apart, at locations 8 to 15.
        for (int i = 0; i < s_instanceLayout.Length; i++)
            s_instanceLayout[i] = new VertexAttribute(MeshInputs.FirstPlace + i, 4, offset + i * 16);
        return s_instanceLayout;
    }

    static readonly VertexAttribute[] s_instanceLayout = new VertexAttribute[3 + MeshInputs.PropertyCount];

    void Upload(GraphicsDevice device)
    {
        int mask = StreamMask();
        if (m_vertices == null || mask != m_streamMask) Create(device, mask);
        for (int i = 0; i < m_streams.Length; i++) m_streams[i].Upload(m_buffers[i]!);
        // Counts vertices, not indices: with 65535 of them the highest index is 65534, which fits
        // 16 bits.
        bool fitsShort = m_streams.Length == 0 || m_streams[0].Count <= MaxShortIndex;
        // Unchanged indices are still written again when the vertex count crosses the limit,
        // because their width changes.
        if (!m_indicesChanged && fitsShort == m_vertices!.HasShortIndices) return;

        m_indicesChanged = false;
        m_vertices!.HasShortIndices = fitsShort;
        if (fitsShort) m_indexBuffer!.Fill(Shorten(Indices));
        else m_indexBuffer!.Fill(Indices);
    }

    int StreamMask()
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
        // An empty stream counts as missing, so filling or emptying one changes the mask and leads
        // to Create.
        if (stream.Count == 0) return 0;
        foreach (var attribute in stream.Attributes) mask |= 1 << attribute.Location;
        return mask;
    }

    void Create(GraphicsDevice device, int mask)
    {
        Free();
        m_streamMask = mask;
        // Positions come first when there are any, so the first stream's count in Upload is the
        // number of vertices.
        m_streams = m_ownStreams
            ?? [.. new VertexStream[] { Positions, Normals, Tangents, Colors, Uv, Uv2, Insets }.Where(static s => s.Count > 0)];
        m_buffers = new GpuBuffer[m_streams.Length];
        m_vertices = new VertexArray(device);
        for (int i = 0; i < m_streams.Length; i++)
        {
            // The new buffer holds nothing yet, so what the stream wrote to an earlier one no
            // longer counts.
            m_streams[i].Forget();
            m_buffers[i] = new GpuBuffer(device);
            m_vertices.Attach(m_buffers[i]!, m_streams[i].ElementSize, perInstance: false, m_streams[i].Attributes);
        }

        m_indexBuffer = new GpuBuffer(device);
        m_vertices.AttachIndices(m_indexBuffer);
        // Makes Upload fill the new index buffer although the indices themselves are the same.
        m_indicesChanged = true;
    }

    void Free()
    {
        m_vertices?.Dispose();
        m_indexBuffer?.Dispose();
        foreach (var buffer in m_buffers) buffer?.Dispose();
        (m_vertices, m_indexBuffer, m_buffers) = (null, null, []);
    }

    static ReadOnlySpan<ushort> Shorten(ReadOnlySpan<int> indices)
    {
        if (s_shortIndices.Length < indices.Length) s_shortIndices = new ushort[indices.Length];
        // The cast would turn 65536 into 0, so Upload calls this only when the vertex count fits.
        for (int i = 0; i < indices.Length; i++) s_shortIndices[i] = (ushort)indices[i];
        return s_shortIndices.AsSpan(0, indices.Length);
    }

    static ushort[] s_shortIndices = [];
}
