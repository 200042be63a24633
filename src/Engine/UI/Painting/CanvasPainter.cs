using System.Numerics;
using Engine.Drawing;
using Silk.NET.OpenGL;
using Texture = Engine.Drawing.Texture;

namespace Engine.UI.Painting;

/// <summary>Draws the quads of sheets: one call for each run.</summary>
sealed unsafe class CanvasPainter
{
    /// <summary>The units below belong to the cameras' shaders.</summary>
    const int FirstTextureUnit = 8;

    const int MaskUnit = FirstTextureUnit + SheetRun.MaxTextures;
    const uint MaskBinding = 0;

    static CanvasPainter? s_current;

    readonly GraphicsDevice m_device;
    readonly ShaderProgram m_program;
    readonly int m_projection;
    readonly GpuBuffer m_indices;
    int m_indexedQuads;

    CanvasPainter(GraphicsDevice device)
    {
        m_device = device;
        m_program = ShaderProgram.Load(device, "canvas");
        m_projection = m_program.Find("projection");
        for (int i = 0; i < SheetRun.MaxTextures; i++) m_program.SetSampler($"texture{i}", FirstTextureUnit + i);
        for (int i = 0; i < MaskTable.MaxTextures; i++) m_program.SetSampler($"maskTexture{i}", MaskUnit + i);
        device.Gl.UniformBlockBinding(m_program.Handle, device.Gl.GetUniformBlockIndex(m_program.Handle, "Masks"), MaskBinding);
        m_indices = new GpuBuffer(device, changesOften: false);
    }

    public static CanvasPainter Of(GraphicsDevice device) =>
        s_current is { } painter && painter.m_device == device ? painter : s_current = new CanvasPainter(device);

    public SheetBuffers CreateBuffers() => new(m_device, m_indices);

    public void Draw(SheetBuffers buffers, in Matrix4x4 projection, ReadOnlySpan<SheetRun> runs, ReadOnlySpan<Texture?> maskTextures)
    {
        m_device.Apply(DrawState.Flat);
        m_program.Set(m_projection, projection);
        m_device.Gl.BindBufferBase(BufferTargetARB.UniformBuffer, MaskBinding, buffers.Masks.Handle);
        for (int i = 0; i < maskTextures.Length; i++) m_device.Bind(maskTextures[i], MaskUnit + i);
        foreach (var run in runs)
        {
            var textures = run.Textures;
            for (int i = 0; i < textures.Length; i++) m_device.Bind(textures[i], FirstTextureUnit + i);
            m_device.Use(m_program);
            m_device.Bind(buffers.Array);
            m_device.Gl.DrawElements(PrimitiveType.Triangles, (uint)run.QuadCount * 6, DrawElementsType.UnsignedInt, (void*)(run.FirstQuad * 6 * sizeof(uint)));
        }
    }

    /// <summary>All sheets share the indices of their quads, which are always the same.</summary>
    public void ReserveIndices(int quadCount)
    {
        if (quadCount <= m_indexedQuads) return;
        m_indexedQuads = (int)BitOperations.RoundUpToPowerOf2((uint)Math.Max(quadCount, 1024));
        uint[] indices = new uint[m_indexedQuads * 6];
        for (uint quad = 0; quad < m_indexedQuads; quad++)
        {
            var six = indices.AsSpan((int)quad * 6, 6);
            (six[0], six[1], six[2], six[3], six[4], six[5]) = (quad * 4, quad * 4 + 1, quad * 4 + 2, quad * 4, quad * 4 + 2, quad * 4 + 3);
        }

        m_indices.Fill<uint>(indices);
    }
}
