using System.Numerics;
using Engine.Maths;
using Engine.Objects;

namespace Engine.Drawing;

/// <summary>Shows a sprite in the plane of its object.</summary>
public sealed class SpriteRenderer : Renderer, IQuadDrawable, IPictured
{
    Sprite? m_sprite;
    SpriteDrawMode m_drawMode;
    Vector2 m_size = Vector2.One;

    [Authored] public Sprite? Sprite { get => m_sprite; set { if (Set(ref m_sprite, value)) ForgetBounds(); } }

    Texture? IPictured.Picture => m_sprite != null ? m_sprite.Texture : null;

    [Authored] public Color Color { get; set; } = Color.White;

    [Authored] public bool FlipX { get; set; }

    [Authored] public bool FlipY { get; set; }

    [Authored] public SpriteDrawMode DrawMode { get => m_drawMode; set { if (Set(ref m_drawMode, value)) ForgetBounds(); } }

    /// <summary>In units, before the object's scale; for all modes but the simple one.</summary>
    [Authored]
    public Vector2 Size
    {
        get => m_drawMode == SpriteDrawMode.Simple && m_sprite != null ? m_sprite.Size : m_size;
        set { if (Set(ref m_size, value)) ForgetBounds(); }
    }

    /// <summary>For a sprite that is drawn by other code: it stays enabled, but no camera shows it.</summary>
    public bool IsHiddenFromCameras { get; set; }

    /// <summary>-1 for an axis that is mirrored.</summary>
    public Vector2 Flip => new(FlipX ? -1 : 1, FlipY ? -1 : 1);

    public override void OnEnable() => SortedDrawables.Add(this);

    public override void OnDisable() => SortedDrawables.Remove(this);

    void ISortedDrawable.Draw(in DrawContext context)
    {
        if (m_sprite == null || IsHiddenFromCameras || Color.A <= 0 || !context.Sees(Bounds)) return;
        BeginQuads(context, m_sprite.Texture);
        var (quads, place, color) = (context.Quads, Owner.LocalToWorld, Color.ToPremultipliedRgba32());
        if (m_drawMode == SpriteDrawMode.Simple) SpriteQuads.AddSimple(quads, m_sprite, place, Flip, color);
        else SpriteQuads.AddSized(quads, m_sprite, m_size, m_drawMode == SpriteDrawMode.Tiled, place, Flip, color);
    }

    protected override Bounds Measure()
    {
        if (m_sprite == null) return default;
        var (min, max) = (-m_sprite.Pivot * Size, (Vector2.One - m_sprite.Pivot) * Size);
        if (FlipX) (min.X, max.X) = (-max.X, -min.X);
        if (FlipY) (min.Y, max.Y) = (-max.Y, -min.Y);
        return new Bounds(new Vector3(min, 0), new Vector3(max, 0));
    }
}

public enum SpriteDrawMode
{
    /// <summary>At the sprite's own size.</summary>
    Simple,

    /// <summary>At any size; the border keeps its own.</summary>
    Sliced,

    /// <summary>At any size; what lies within the border is repeated.</summary>
    Tiled,
}
