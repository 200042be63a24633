using System.Numerics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Engine.Drawing;

/// <summary>Collects quads and draws those that share material and texture in one call.</summary>
public sealed class QuadBatch
{
    /// <summary>The default material.</summary>
    static readonly Material s_plain = new() { Shader = "quad", Blend = BlendMode.Normal, Cull = CullMode.None };

    readonly GraphicsDevice m_device;
    readonly GpuBuffer m_buffer;
    readonly GpuBuffer m_extrasBuffer;
    readonly VertexArray m_vertices, m_verticesWithExtras;
    Quad[] m_quads = new Quad[256];
    QuadExtras[] m_extras = [];
    int m_count;
    bool m_hasExtras;
    Material m_material = s_plain;
    ShaderValues? m_overrides;
    Texture? m_texture;
    DrawState m_state;

    internal QuadBatch(GraphicsDevice device)
    {
        m_device = device;
        m_buffer = new GpuBuffer(device);
        m_extrasBuffer = new GpuBuffer(device);
        m_vertices = CreateVertices();
        m_verticesWithExtras = CreateVertices();
        m_verticesWithExtras.Attach(m_extrasBuffer, Unsafe.SizeOf<QuadExtras>(), perInstance: true, QuadExtras.Layout);
    }

    /// <summary>The shader that is used now wants <see cref="QuadExtras"/>.</summary>
    public bool TakesExtras => m_material.ShaderOn(m_device).TakesExtras;

    /// <summary>Sets the state for the next quads. Pending quads are flushed first if it differs.</summary>
    public void Use(Texture? texture, Material? material = null, ShaderValues? overrides = null)
    {
        if (material == null) material = s_plain;
        if (texture == null) texture = Texture.White;
        var state = material.State with { Cull = CullMode.None };
        if (ReferenceEquals(texture, m_texture) && ReferenceEquals(material, m_material)
            && overrides == m_overrides && state == m_state)
        {
            return;
        }

        Flush();
        (m_texture, m_material, m_overrides, m_state) = (texture, material, overrides, state);
    }

    public void Add(in Quad quad)
    {
        if (m_hasExtras) Flush();
        if (m_count == m_quads.Length) Array.Resize(ref m_quads, m_count * 2);
        m_quads[m_count++] = quad;
    }

    /// <summary>Room for many quads, to be filled by the caller.</summary>
    public Span<Quad> Add(int count)
    {
        if (m_hasExtras) Flush();
        return Reserve(count);
    }

    /// <summary>The same for quads that bring further numbers along. They are not drawn together with others.</summary>
    public Span<Quad> Add(int count, out Span<QuadExtras> extras)
    {
        if (!m_hasExtras) Flush();
        m_hasExtras = true;
        var quads = Reserve(count);
        if (m_extras.Length < m_quads.Length) Array.Resize(ref m_extras, m_quads.Length);
        extras = m_extras.AsSpan(m_count - count, count);
        return quads;
    }

    /// <summary>Draws everything that was added. Call it before drawing without the batch.</summary>
    public void Flush()
    {
        if (m_count == 0) return;
        m_buffer.Fill<Quad>(m_quads.AsSpan(0, m_count));
        m_device.Apply(m_state);
        m_material.ShaderOn(m_device).Use(m_device, m_material, m_overrides, m_texture);
        if (m_hasExtras) m_extrasBuffer.Fill<QuadExtras>(m_extras.AsSpan(0, m_count));
        m_device.DrawStrip(m_hasExtras ? m_verticesWithExtras : m_vertices, vertexCount: 4, m_count);
        m_count = 0;
        m_hasExtras = false;
    }

    Span<Quad> Reserve(int count)
    {
        if (m_count + count > m_quads.Length) Array.Resize(ref m_quads, Math.Max(m_count + count, m_quads.Length * 2));
        m_count += count;
        return m_quads.AsSpan(m_count - count, count);
    }

    VertexArray CreateVertices()
    {
        var vertices = new VertexArray(m_device);
        vertices.Attach(m_buffer, Unsafe.SizeOf<Quad>(), perInstance: true, Quad.Layout);
        return vertices;
    }
}

/// <summary>
/// What a particle tells the shader beyond its picture, if that asks for it: see quad-place.glsl. Bodies have them as instance
/// values of these names. An effect's <see cref="ParticleEffect.Streams"/> fill them with other things.
/// </summary>
/// <param name="Custom1">Custom data defined by the effect.</param>
/// <param name="Motion">The velocity, and the life from 0 to 1.</param>
[StructLayout(LayoutKind.Sequential)]
public readonly record struct QuadExtras(Vector4 Custom1, Vector4 Custom2, Vector4 Motion)
{
    /// <summary>How many numbers it holds.</summary>
    public const int Width = 12;

    internal static readonly VertexAttribute[] Layout = [new(5, 4, 0), new(6, 4, 16), new(7, 4, 32)];

    internal static readonly ShaderProperty Custom1Name = new("_Custom1"), Custom2Name = new("_Custom2");
    internal static readonly ShaderProperty MotionName = new("_Motion");
}
