/*
 * Copies a renderer's look into canvas quads without moving the renderer. Setting the source or
 * calling Refresh marks the graphic dirty, and Draw then reads the sprite, colour and transform
 * afresh. A renderer that moves or animates therefore needs a Refresh each time.
 */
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
        // Applied from left to right: flip in the renderer's own space, then to the world, then
        // into this graphic's space.
        var toCanvas = Matrix4x4.CreateScale(new Vector3(source.Flip, 1)) * source.Owner.LocalToWorld * Owner.WorldToLocal;
        uint color = (source.Color * Color).ToRgba32();
        // Only simple sprites are deformed by a skin; other draw modes use the plain quad.
        var skin = source.DrawMode == SpriteDrawMode.Simple ? source.Get<SpriteSkin>() : null;
        var deformed = skin != null && skin.IsActiveAndEnabled ? skin.Deform(sprite) : [];
        if (deformed.IsEmpty)
        {
            // Corners are measured from the pivot: with pivot 0.5 and size 2, the corner (0, 0)
            // lands at (-1, -1).
            var corners = quads.Add(sprite.Texture);
            for (int i = 0; i < corners.Length; i++)
                Place(ref corners[i], new Vector3((s_corners[i] - sprite.Pivot) * source.Size, 0), s_corners[i]);
            return;
        }

        // Deformed points exist only if there was a skin, so it can't be null here. Each grid cell
        // becomes one quad.
        for (int cell = 0; cell < skin!.Columns * skin.Rows; cell++)
        {
            var (a, b, c, d) = skin.CornersOf(cell);
            ReadOnlySpan<int> vertices = [a, b, c, d];
            var corners = quads.Add(sprite.Texture);
            for (int i = 0; i < corners.Length; i++) Place(ref corners[i], deformed[vertices[i]], skin.ShareOf(vertices[i]));
        }

        void Place(ref CanvasVertex corner, Vector3 position, Vector2 share) =>
            (corner.Position, corner.Texture, corner.Color) =
                (Vector3.Transform(position, toCanvas), sprite.TextureCoordinateAt(share), color);
    }
}
