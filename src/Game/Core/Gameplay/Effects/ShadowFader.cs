using Engine.Drawing;

namespace Core.Gameplay;

/// <summary>Takes the shadows of bodies over to twins that throw nothing else, and fades those.</summary>
public sealed class ShadowFader
{
    readonly List<MeshRenderer> m_casters = new(8);

    public int Count => m_casters.Count;

    /// <param name="root">All that throws a shadow on and below it.</param>
    /// <param name="material">Throws as much shadow as its "_Alpha" says.</param>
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
