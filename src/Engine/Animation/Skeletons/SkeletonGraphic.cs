using System.Numerics;
using Engine.UI;
using Engine.UI.Painting;

namespace Engine.Animation;

/// <summary>Shows a <see cref="SkeletonPlayer"/>'s figure on a canvas, standing on its pivot. Lets touches through.</summary>
public sealed class SkeletonGraphic : Graphic
{
    SkeletonPlayer? m_player;

    public SkeletonGraphic() => CatchesTouches = false;

    public override void OnEnable()
    {
        base.OnEnable();
        m_player = Get<SkeletonPlayer>();
        if (m_player != null) m_player.Posed += SetDirty;
    }

    public override void OnDisable()
    {
        base.OnDisable();
        if (m_player != null) m_player.Posed -= SetDirty;
    }

    protected override void Draw(QuadList quads)
    {
        if (m_player == null) return;
        Span<Vector2> places = stackalloc Vector2[4];
        foreach (var slot in m_player.Figure.Slots)
        {
            if (!slot.IsVisible) continue;
            slot.GetCorners(places);
            var corners = quads.Add(slot.Sprite!.Texture);
            QuadList.Place(corners, default, slot.Sprite.TextureCoordinates, (slot.Color * Color).ToRgba32());
            for (int i = 0; i < corners.Length; i++) corners[i].Position = new Vector3(places[i], 0);
        }
    }
}
