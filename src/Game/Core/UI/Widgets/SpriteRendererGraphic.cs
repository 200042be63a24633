using System.Numerics;
using Engine.Drawing;
using Engine.UI;
using Engine.UI.Painting;

namespace Core.UI;

/// <summary>Draws a sprite renderer among the graphics of a canvas, at the place where the renderer stands.</summary>
public sealed class SpriteRendererGraphic : Graphic
{
    /// <summary>A quad's corners as shares of the sprite, in the order that quads want them.</summary>
    static readonly Vector2[] s_corners = [new(0, 0), new(0, 1), new(1, 1), new(1, 0)];

    public SpriteRendererGraphic() => CatchesTouches = false;

    public SpriteRenderer? Source
    {
        get;
        set
        {
            field = value;
            Refresh();
        }
    }

    /// <summary>Drawn only outside the nearest mask, instead of inside it.</summary>
    public bool InvertMask
    {
        get => MaskSide == MaskSide.Outside;
        set => MaskSide = value ? MaskSide.Outside : MaskSide.Inside;
    }

    public void Refresh() => SetDirty();

    protected override void Draw(QuadList quads)
    {
        var source = Source;
        if (source == null || !source.IsActiveAndEnabled || source.Sprite == null) return;
        var sprite = source.Sprite;
        var toCanvas = source.Owner.LocalToWorld * Owner.WorldToLocal;
        var size = source.Size * new Vector2(source.FlipX ? -1 : 1, source.FlipY ? -1 : 1);
        var part = sprite.TextureCoordinates;
        var (from, to) = (new Vector2(part.X, part.Y), new Vector2(part.Z, part.W));
        uint color = (source.Color * Color).ToRgba32();
        var vertices = quads.Add(sprite.Texture);
        for (int i = 0; i < vertices.Length; i++)
        {
            var position = Vector3.Transform(new Vector3((s_corners[i] - sprite.Pivot) * size, 0), toCanvas);
            (vertices[i].Position, vertices[i].Texture, vertices[i].Color) = (position, Vector2.Lerp(from, to, s_corners[i]), color);
        }
    }
}
