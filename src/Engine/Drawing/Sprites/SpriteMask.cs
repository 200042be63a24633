using System.Numerics;
using System.Runtime.InteropServices;
using Engine.Objects;

namespace Engine.Drawing;

/// <summary>Where its sprite is opaque, pictures that ask for it show or hide.</summary>
public sealed class SpriteMask : Component
{
    static readonly List<SpriteMask> s_masks = [];

    [Authored] public Sprite? Sprite { get; set; }

    /// <summary>The least opacity that counts.</summary>
    [Authored] public float AlphaCutoff { get; set; } = 0.2f;

    /// <summary>Concerns only what lies between the back, itself excluded, and the front.</summary>
    [Authored] public bool HasRange { get; set; }

    [Authored] public int BackLayer { get; set; }

    [Authored] public int BackOrder { get; set; }

    [Authored] public int FrontLayer { get; set; }

    [Authored] public int FrontOrder { get; set; }

    internal static ReadOnlySpan<SpriteMask> All => CollectionsMarshal.AsSpan(s_masks);

    public override void OnEnable() => s_masks.Add(this);

    public override void OnDisable() => s_masks.Remove(this);

    internal bool Concerns(Renderer renderer)
    {
        if (Sprite == null) return false;
        if (!HasRange) return true;
        var order = (renderer.SortingLayer, renderer.SortingOrder);
        return order.CompareTo((BackLayer, BackOrder)) > 0 && order.CompareTo((FrontLayer, FrontOrder)) <= 0;
    }

    internal void Draw(QuadBatch quads)
    {
        uint cutoff = (uint)Math.Clamp(AlphaCutoff * 255, 1, 255) << 24;
        SpriteQuads.AddSimple(quads, Sprite!, Owner.LocalToWorld, Vector2.One, cutoff);
    }
}
