using System.Numerics;
using System.Runtime.InteropServices;
using Engine.Drawing;

namespace Engine.UI.Painting;

/// <summary>Uploads the quads to the GPU and draws them.</summary>
sealed partial class Sheet
{
    SheetBuffers? m_buffers;
    bool m_isUploaded;

    // Within its own group the sheet stands among the group's sprites and particles.
    int ISortedDrawable.SortingLayer => group != null ? 0 : SortingLayer;

    int ISortedDrawable.SortingOrder => group != null ? 0 : SortingOrder;

    int ISortedDrawable.Layer => Canvas.Owner.Layer;

    SortingGroup? ISortedDrawable.Group => group;

    float ISortedDrawable.DistanceTo(Camera camera) => Canvas.Root.PlaneDistance;

    void ISortedDrawable.Draw(in DrawContext context)
    {
        // Other cameras may look at the same layer, but a canvas is attached to only one of them.
        if (context.Camera == Camera) Draw(context.Device, context.ViewProjection);
    }

    public void Draw(GraphicsDevice device, in Matrix4x4 projection)
    {
        if (m_runCount == 0) return;
        var painter = CanvasPainter.Of(device);
        if (m_buffers?.Device != device) (m_buffers, m_isUploaded) = (painter.CreateBuffers(), false);
        if (!m_isUploaded)
        {
            m_isUploaded = true;
            painter.ReserveIndices(m_vertexCount / 4);
            m_buffers.Fill(m_vertices.AsSpan(0, m_vertexCount), m_masks.Entries);
        }

        painter.Draw(m_buffers, projection, CollectionsMarshal.AsSpan(m_runs)[..m_runCount], m_masks.Textures);
    }

    /// <summary>See <see cref="Sheets.LoadTextures"/>.</summary>
    public void LoadTextures(Action<Texture> load)
    {
        foreach (var run in CollectionsMarshal.AsSpan(m_runs)[..m_runCount])
        {
            foreach (var texture in run.Textures)
            {
                if (texture != null) load(texture);
            }
        }
    }

    /// <summary>Frees what the sheet holds on the graphics card.</summary>
    public void Release()
    {
        if (m_buffers != null && m_buffers.Device == GraphicsDevice.Current) m_buffers.Dispose();
        m_buffers = null;
    }
}
