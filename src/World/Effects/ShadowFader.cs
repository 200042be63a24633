using Engine.Drawing;

namespace Core.Gameplay;

/// <summary>Moves the shadows of bodies to shadow-only twins, and fades those.</summary>
public sealed class ShadowFader
{
    readonly List<MeshRenderer> m_casters = new(8);

    public int Count => m_casters.Count;

    /// <param name="root">Its own and its descendants' shadow casters are added.</param>
    /// <param name="material">Casts a shadow in proportion to its "_Alpha".</param>
    public void Add(SceneObject? root, Material? material)
    {
        if (root == null || material == null) return;
        foreach (var source in root.GetAllBelow<MeshRenderer>())
        {
            if (!source.Enabled || source.Shadows == ShadowMode.Off) continue;
            if (!FadingTwin.AddTo(m_casters, source, "FadingShadow", material, ShadowMode.Only)) continue;
            if (source.Shadows == ShadowMode.Only) source.Enabled = false;
            else source.Shadows = ShadowMode.Off;
        }
    }

    public void SetAlpha(float alpha) => FadingTwin.SetAlpha(m_casters, alpha);
}
