/*
 * After each frame's updates, shifts every layer's texture part by the content's position,
 * measured from the offsets stored at creation, so no error builds up.
 */
using System.Numerics;
using Engine.UI;
using Engine.UI.Widgets;

namespace Core.UI;

/// <summary>Moves tiled patterns along with a scroll view's content.</summary>
public sealed class ScrollingTiledBackground : Component
{
    [Authored] ScrollView? m_scroll;
    [Authored] List<Layer> m_layers = [];

    Vector2[] m_baseOffsets = [];

    /// <summary>
    /// Offsets are matched to layers by index, so the list must keep its length and order
    /// afterwards. A layer without an image still takes a place.
    /// </summary>
    public override void OnCreate() =>
        m_baseOffsets = [.. m_layers.Select(static layer => layer.Image != null ? layer.Image.Part.Min : Vector2.Zero)];

    public override void OnLateUpdate()
    {
        if (m_scroll == null || m_scroll.Content == null) return;
        var scrolled = m_scroll.Content.AnchoredPosition;
        for (int i = 0; i < m_layers.Count; i++)
        {
            var image = m_layers[i].Image;
            if (image == null || image.Rect.Width <= 0 || image.Rect.Height <= 0) continue;
            // Converts canvas units to texture shares: scrolled by 100, with a part 2 wide on an
            // image 400 wide, gives 0.5 at parallax 1.
            var shift = scrolled * image.Part.Size / image.Rect.Size * m_layers[i].Parallax;
            image.Part = image.Part with { Min = m_baseOffsets[i] - shift };
        }
    }

    /// <summary>A pattern, and how fast it moves: 1 keeps pace with the content.</summary>
    [Engine.Content.ContentName("TiledLayer")]
    public sealed class Layer
    {
        [Authored] public RawImage? Image { get; set; }

        [Authored] public float Parallax { get; set; } = 1;
    }
}
