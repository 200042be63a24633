using System.Numerics;
using System.Runtime.InteropServices;
using Engine.Objects;

namespace Engine.Drawing;

/// <summary>A stencil mask: renderers that opt in are shown or hidden where its sprite is opaque.</summary>
public sealed class SpriteMask : Component
{
    static readonly List<SpriteMask> s_masks = [];

    [Authored] public Sprite? Sprite { get; set; }

    /// <summary>Has the shape of the sprite renderer on the same object, if that has a sprite: sliced and tiled ones too.</summary>
    [Authored] public bool TakesRendererShape { get; set; }

    /// <summary>The least opacity that counts.</summary>
    [Authored] public float AlphaCutoff { get; set; } = 0.2f;

    /// <summary>Concerns only what lies between the back, itself excluded, and the front.</summary>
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

    internal static ReadOnlySpan<SpriteMask> All => CollectionsMarshal.AsSpan(s_masks);

    public override void OnEnable() => s_masks.Add(this);

    public override void OnDisable() => s_masks.Remove(this);

    internal bool Concerns(Renderer renderer)
    {
        if (ShapeSprite == null) return false;
        if (!HasRange) return true;
        var order = (renderer.SortingLayer, renderer.SortingOrder);
        return order.CompareTo((BackLayer, BackOrder)) > 0 && order.CompareTo((FrontLayer, FrontOrder)) <= 0;
    }

    internal void Draw(QuadBatch quads)
    {
        uint cutoff = (uint)Math.Clamp(AlphaCutoff * 255, 1, 255) << 24;
        if (ShapeRenderer != null) ShapeRenderer.AddQuads(quads, cutoff);
        else SpriteQuads.AddSimple(quads, Sprite!, Owner.LocalToWorld, Vector2.One, cutoff);
    }
}
