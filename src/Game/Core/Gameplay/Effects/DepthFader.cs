using Engine.Drawing;

namespace Core.Gameplay;

/// <summary>Gives bodies a twin each that only hides what is behind them, and fades those twins.</summary>
public sealed class DepthFader
{
    readonly List<MeshRenderer> m_twins = new(8);

    /// <param name="root">All that is seen on and below it.</param>
    /// <param name="material">Lays down depth as far as its "_Alpha" says.</param>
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
