using Engine.Drawing;
using VertexArray = Engine.Drawing.VertexArray;

namespace Engine.UI.Painting;

/// <summary>A sheet's vertices and masks on the graphics card.</summary>
sealed unsafe class SheetBuffers : IDisposable
{
    readonly GpuBuffer m_vertices;

    public SheetBuffers(GraphicsDevice device, GpuBuffer indices)
    {
        m_vertices = new GpuBuffer(device);
        Masks = new GpuBuffer(device);
        Array = new VertexArray(device);
        Array.AttachIndices(indices);
        Array.Attach(m_vertices, sizeof(CanvasVertex), perInstance: false, CanvasVertex.Layout);
    }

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
}
