namespace Engine.Dynamics;

/// <summary>A string, a rod or a spring: keeps the distance of two points between a least and a greatest value.</summary>
public sealed class DistanceJoint : Joint
{
    float m_minDistance;
    float m_maxDistance;
    float m_spring;
    float m_damper;

    [Authored]
    public float MinDistance { get => m_minDistance; set => Set(ref m_minDistance, value); }

    [Authored]
    public float MaxDistance { get => m_maxDistance; set => Set(ref m_maxDistance, value); }

    /// <summary>Force per unit of stretch beyond the limits; 0 makes them hard.</summary>
    [Authored]
    public float Spring { get => m_spring; set => Set(ref m_spring, value); }

    /// <summary>Force per unit of speed while beyond the limits.</summary>
    [Authored]
    public float Damper { get => m_damper; set => Set(ref m_damper, value); }

    private protected override void SetUp(ref JointRules rules)
    {
        rules.FollowsLine = true;
        rules.LeastOffset.X = m_minDistance;
        rules.MostOffset.X = m_maxDistance;
        rules.OffsetSpring = new JointRules.Spring(m_spring, m_damper);
    }
}
