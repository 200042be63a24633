using Engine.Drawing;

namespace Core.Gameplay;

/// <summary>Gives bodies depth-only twins, and fades those.</summary>
public sealed class DepthFader
{
    readonly List<MeshRenderer> m_twins = new(8);

    /// <param name="root">Its own and its descendants' renderers are added.</param>
    /// <param name="material">Writes depth in proportion to its "_Alpha".</param>
    public void Add(SceneObject? root, Material? material)
    {
        if (root == null || material == null) return;
        foreach (var source in root.GetAllBelow<MeshRenderer>())
        {
            if (source.Enabled && source.Shadows != ShadowMode.Only)
                FadingTwin.AddTo(m_twins, source, "FadingDepth", material, ShadowMode.Off);
        }
    }

    public void SetAlpha(float alpha) => FadingTwin.SetAlpha(m_twins, alpha);
}
