using System.Runtime.InteropServices;
using Engine.Drawing;
using Silk.NET.OpenGL;
using VertexArray = Engine.Drawing.VertexArray;

namespace Engine.UI.Painting;

/// <summary>A sheet's vertices and masks on the graphics card.</summary>
sealed unsafe class SheetBuffers : IDisposable
{
    readonly GpuBuffer m_vertices;

    public SheetBuffers(GraphicsDevice device, GpuBuffer indices)
    {
        Device = device;
        m_vertices = new GpuBuffer(device);
        Masks = new GpuBuffer(device);
        Array = new VertexArray(device);
        Array.AttachIndices(indices);
        Array.Attach(m_vertices, sizeof(CanvasVertex), perInstance: false,
            new VertexAttribute(0, 3, Offset(nameof(CanvasVertex.Position))),
            new VertexAttribute(1, 2, Offset(nameof(CanvasVertex.Texture))),
            new VertexAttribute(2, 4, Offset(nameof(CanvasVertex.Color)), VertexAttribPointerType.UnsignedByte, Normalized: true),
            new VertexAttribute(3, 4, Offset(nameof(CanvasVertex.SecondColor)), VertexAttribPointerType.UnsignedByte, Normalized: true),
            new VertexAttribute(4, 4, Offset(nameof(CanvasVertex.Amounts)), VertexAttribPointerType.UnsignedByte, Normalized: true),
            new VertexAttribute(5, 4, Offset(nameof(CanvasVertex.Kind)), VertexAttribPointerType.UnsignedByte));
    }

    public GraphicsDevice Device { get; }

    public VertexArray Array { get; }

    public GpuBuffer Masks { get; }

    public void Fill(ReadOnlySpan<CanvasVertex> vertices, ReadOnlySpan<MaskEntry> masks)
    {
        m_vertices.Fill(vertices);

        // The shader's block has a fixed size, and reading beyond a smaller buffer isn't allowed.
        Span<MaskEntry> all = stackalloc MaskEntry[MaskEntry.MaxCount];
        masks.CopyTo(all);
        Masks.Fill<MaskEntry>(all);
    }

    public void Dispose()
    {
        Array.Dispose();
        m_vertices.Dispose();
        Masks.Dispose();
    }

    static int Offset(string field) => (int)Marshal.OffsetOf<CanvasVertex>(field);
}
