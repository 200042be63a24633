using System.Numerics;
using Engine.Drawing;
using Engine.Maths;

namespace Engine.Animation;

/// <summary>Shows the figure of a <see cref="SkeletonPlayer"/> in the plane of its object.</summary>
public sealed class SkeletonRenderer : Renderer, IQuadDrawable
{
    SkeletonPlayer? m_player;

    [Authored] public Color Color { get; set; } = Color.White;

    /// <summary>How many pixels of the design make a unit.</summary>
    [Authored] public float PixelsPerUnit { get; set; } = 100;

    public override void OnEnable()
    {
        SortedDrawables.Add(this);
        m_player = Get<SkeletonPlayer>();
        if (m_player != null) m_player.Posed += ForgetBounds;
    }

    public override void OnDisable()
    {
        SortedDrawables.Remove(this);
        if (m_player != null) m_player.Posed -= ForgetBounds;
    }

    void ISortedDrawable.Draw(in DrawContext context)
    {
        if (m_player == null || Color.A <= 0 || !context.Sees(Bounds)) return;
        MarkSeen();
        ref readonly var place = ref Owner.LocalToWorld;
        Span<Vector2> corners = stackalloc Vector2[4];
        foreach (var slot in m_player.Figure.Slots)
        {
            if (!slot.IsVisible) continue;
            slot.GetCorners(corners);
            BeginQuads(context, slot.Sprite!.Texture);
            context.Quads.Add(new Quad(
                Vector3.Transform(new Vector3((corners[0] + corners[2]) / 2 / PixelsPerUnit, 0), place),
                (slot.Color * Color).ToPremultipliedRgba32(),
                Vector3.TransformNormal(new Vector3((corners[3] - corners[0]) / 2 / PixelsPerUnit, 0), place),
                Vector3.TransformNormal(new Vector3((corners[1] - corners[0]) / 2 / PixelsPerUnit, 0), place),
                slot.Sprite.TextureCoordinates));
        }
    }

    protected override Bounds Measure()
    {
        var bounds = Bounds.Empty;
        if (m_player == null) return bounds;
        Span<Vector2> corners = stackalloc Vector2[4];
        foreach (var slot in m_player.Figure.Slots)
        {
            if (!slot.IsVisible) continue;
            slot.GetCorners(corners);
            foreach (var corner in corners) bounds = bounds.Union(new Vector3(corner / PixelsPerUnit, 0));
        }

        return bounds;
    }
}
