using Engine.Maths;

namespace Core.Gameplay;

/// <summary>Gives shadows on the floor another colour while it is there.</summary>
public sealed class GroundShadowColor : Component
{
    [Authored] Color m_color = new(0.21392353f, 0.4245283f, 0.082102165f);

    /// <summary>Defaults to the arena's ground.</summary>
    [Authored] Ground? m_ground;

    public Color Color => m_color;

    public override void OnEnable()
    {
        if (m_ground == null) m_ground = Scenes.FindComponent<Ground>(includeInactive: true);
        if (m_ground != null) m_ground.SetShadowColor(this, m_color);
    }

    public override void OnDisable()
    {
        if (m_ground != null) m_ground.ClearShadowColor(this);
    }
}
