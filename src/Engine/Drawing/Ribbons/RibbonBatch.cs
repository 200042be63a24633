/*
 * Turns rows of points into one triangle strip and sends it to the graphics device. Add appends
 * two edge vertices a point to a growing array on the CPU; Draw uploads what has gathered, draws
 * it with a single material and empties the batch. So ribbons that need different materials need a
 * Draw between their Adds. The array itself is kept for reuse.
 */
using System.Numerics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Engine.Maths;

namespace Engine.Drawing;

/// <summary>Draws camera-facing ribbons; all that are added together share one draw call.</summary>
sealed class RibbonBatch
{
    /// <summary>How shaders read a ribbon's edge: see ribbon.glsl.</summary>
    public static readonly VertexAttribute[] Layout =
        [new(0, 3, 0), new(1, 4, 12, VertexNumber.Byte, Normalized: true), new(2, 2, 16), new(3, 3, 24)];

    static readonly Material s_plain = new() { Shader = "ribbon", Blend = BlendMode.Normal, Cull = CullMode.None };

    readonly GraphicsDevice m_device;
    readonly GpuBuffer m_buffer;
    readonly VertexArray m_vertices;
    Vertex[] m_data = new Vertex[256];
    int m_count;

    /// <summary>A texture coordinate of the batch lies outside of 0 to 1.</summary>
    bool m_repeatsTexture;

    public RibbonBatch(GraphicsDevice device)
    {
        m_device = device;
        m_buffer = new GpuBuffer(device);
        m_vertices = new VertexArray(device);
        m_vertices.Attach(m_buffer, Unsafe.SizeOf<Vertex>(), perInstance: false, Layout);
    }

    /// <param name="textureWidth">How often the texture fits across the ribbon.</param>
    public void Add(ReadOnlySpan<RibbonPoint> points, Vector3 eye, float textureWidth = 1)
    {
        if (points.Length < 2) return;
        // Two vertices a point, plus two to join an earlier ribbon: 3 points after another ribbon
        // take 8.
        if (m_count + points.Length * 2 + 2 > m_data.Length)
            Array.Resize(ref m_data, Math.Max(m_data.Length * 2, m_count + points.Length * 2 + 2));
        // Where the path stands still or runs straight at the eye, the cross product is almost
        // zero and can't be normalized. The point then keeps the side of the one before it, or
        // this one at the start.
        var side = Vector3.UnitY;
        for (int i = 0; i < points.Length; i++)
        {
            ref readonly var point = ref points[i];
            // The direction runs from the previous to the next point, which smooths corners. The
            // ends, clamped, use their single neighbour: of 3 points, the middle one takes p2 -
            // p0, the first p1 - p0.
            var along = points[Math.Min(i + 1, points.Length - 1)].Position - points[Math.Max(i - 1, 0)].Position;
            var across = Vector3.Cross(along, point.Position - eye);
            if (across.LengthSquared() > 1e-12f) side = Vector3.Normalize(across);
            var reach = side * (point.Width / 2);
            uint color = point.Color.ToPremultipliedRgba32();
            m_repeatsTexture |= point.Along is < 0 or > 1 || textureWidth is < 0 or > 1;
            var first = new Vertex(point.Position + reach, color, new Vector2(point.Along, 0), side);

            // Ribbons are joined by degenerate triangles.
            if (i == 0 && m_count > 0)
            {
                // Repeating the last vertex and the new first one gives a, b, b, c, c, d: each
                // triangle across the gap has two equal corners and covers nothing.
                m_data[m_count] = m_data[m_count - 1];
                m_count++;
                m_data[m_count++] = first;
            }

            m_data[m_count++] = first;
            m_data[m_count++] = new Vertex(point.Position - reach, color, new Vector2(point.Along, textureWidth), -side);
        }
    }

    public void Draw(Material? material, ShaderValues? overrides)
    {
        if (m_count == 0) return;
        if (material == null) material = s_plain;
        if (m_repeatsTexture) LetRepeat(material, overrides);
        m_buffer.Fill<Vertex>(m_data.AsSpan(0, m_count));
        // The strip's winding depends on how the path runs past the eye, so culling is off
        // whatever the material says.
        m_device.Apply(material.State with { Cull = CullMode.None });
        var shader = material.ShaderOn(m_device);
        shader.Use(m_device, material, overrides);
        shader.SetMesh(default, receivesShadows: true);
        m_device.DrawStrip(m_vertices, m_count);
        (m_count, m_repeatsTexture) = (0, false);
    }

    static void LetRepeat(Material material, ShaderValues? overrides)
    {
        // Sets the flag on the texture itself, so it outlasts this draw.
        var texture = MaterialUniforms.FindTexture(Material.MainTextureValue, material, overrides);
        if (texture != null) texture.Repeats = true;
    }

    /// <summary>
    /// The field order and the 36 bytes must match Layout: offsets 0, 12, 16 and 24.
    /// </summary>
    [StructLayout(LayoutKind.Sequential)]
    readonly record struct Vertex(Vector3 Position, uint Color, Vector2 Uv, Vector3 Side);
}

/// <summary>A point on the centre line of a ribbon.</summary>
/// <param name="Along">The texture's coordinate along the ribbon.</param>
readonly record struct RibbonPoint(Vector3 Position, float Width, Color Color, float Along);
