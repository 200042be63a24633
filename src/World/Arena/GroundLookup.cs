using Engine.Drawing;
using Engine.Loop;

namespace Core.Gameplay;

/// <summary>Finds the arena's ground, active or not. While there is none, it searches once a second.</summary>
sealed class GroundLookup
{
    const float Interval = 1;

    Ground? m_ground;
    double m_nextSearch;

    public Ground? Ground
    {
        get
        {
            if (m_ground != null || Time.UnscaledNow < m_nextSearch) return m_ground;
            m_nextSearch = Time.UnscaledNow + Interval;
            return m_ground = Scenes.FindComponent<Ground>(includeInactive: true);
        }
    }

    public MeshRenderer? Renderer => Ground != null ? Ground.Renderer : null;

    /// <summary>The opacity of the shadows painted by the ground's material.</summary>
    public float ShadowAlpha => Renderer != null && Renderer.Material != null
        ? Math.Clamp(Renderer.Material.Values.GetFloat(GroundMaterial.ShadowAlphaValue), 0, 1)
        : 0;
}
