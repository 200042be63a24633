using Engine.Objects;

namespace Engine.Drawing;

/// <summary>
/// Says that renderers that opt in are to be shown or hidden where its sprite is opaque. Cameras take no notice of it: it is for
/// whoever shows the sprites on a canvas, where a <c>Mask</c> does the work.
/// </summary>
public sealed class SpriteMask : Component
{
    [Authored] public Sprite? Sprite { get; set; }

    /// <summary>Has the shape of the sprite renderer on the same object, if that has a sprite: sliced and tiled ones too.</summary>
    [Authored] public bool TakesRendererShape { get; set; }

    /// <summary>The least opacity that counts.</summary>
    [Authored] public float AlphaCutoff { get; set; } = 0.2f;

    /// <summary>Concerns only what lies between the back and the front.</summary>
    [Authored] public bool HasRange { get; set; }

    [Authored] public int BackLayer { get; set; }

    [Authored] public int BackOrder { get; set; }

    [Authored] public int FrontLayer { get; set; }

    [Authored] public int FrontOrder { get; set; }

    /// <summary>The renderer that gives the shape; null if the mask's own sprite does.</summary>
    public SpriteRenderer? ShapeRenderer =>
        TakesRendererShape && Owner.TryGet(out SpriteRenderer? renderer) && renderer.Sprite != null ? renderer : null;

    /// <summary>The renderer's sprite, or else the mask's own.</summary>
    public Sprite? ShapeSprite => ShapeRenderer != null ? ShapeRenderer.Sprite : Sprite;
}
