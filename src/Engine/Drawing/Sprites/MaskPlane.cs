/*
 * Prepare gathers the masks that concern a renderer and compares them with those drawn last. If
 * they differ, it clears the stencil and draws the new set, which raises the stencil without
 * touching colour. Sprites in a row with the same masks thus share one stencil.
 */
namespace Engine.Drawing;

/// <summary>Draws a sprite's masks into the stencil buffer, unless they are still there from the previous sprite.</summary>
sealed class MaskPlane(GraphicsDevice device)
{
    static readonly Material s_material = new() { Shader = "quad-mask", Cull = CullMode.None, WritesDepth = false };

    readonly List<SpriteMask> m_drawn = [];
    readonly List<SpriteMask> m_wanted = [];

    public void Prepare(Renderer renderer, QuadBatch quads)
    {
        m_wanted.Clear();
        foreach (var mask in SpriteMask.All)
        {
            if (mask.Concerns(renderer)) m_wanted.Add(mask);
        }

        if (IsDrawn()) return;
        Clear(quads);
        foreach (var mask in m_wanted)
        {
            quads.Use(mask.ShapeSprite!.Texture, s_material, null, StencilMode.Raise, 0, writesColor: false);
            mask.Draw(quads);
            m_drawn.Add(mask);
        }

        quads.Flush();
    }

    /// <summary>Other code expects a clear stencil buffer.</summary>
    public void Clear(QuadBatch quads)
    {
        if (m_drawn.Count == 0) return;
        // Queued quads may still depend on the old stencil, so they are drawn before it is wiped.
        quads.Flush();
        device.ClearStencil();
        m_drawn.Clear();
    }

    bool IsDrawn()
    {
        // Compares identity and order; both lists follow the order of SpriteMask.All.
        if (m_drawn.Count != m_wanted.Count) return false;
        for (int i = 0; i < m_drawn.Count; i++)
        {
            if (!ReferenceEquals(m_drawn[i], m_wanted[i])) return false;
        }

        return true;
    }
}
