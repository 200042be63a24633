using Engine.Maths;
using Engine.Objects;
using Jitter2.LinearMath;

namespace Engine.Dynamics;

/// <summary>
/// A joint with three linear and three angular axes, each configured separately. The axes are those of this object when the joint
/// is connected; angles are measured from that pose.
/// </summary>
public sealed class ConfigurableJoint : Joint
{
    JointMotion m_motionX;
    JointMotion m_motionY;
    JointMotion m_motionZ;
    JointMotion m_turnX;
    JointMotion m_turnY;
    JointMotion m_turnZ;
    float m_linearLimit;
    float m_linearSpring;
    float m_linearDamper;
    float m_angularLimit;
    float m_angularSpring;
    float m_angularDamper;
    float m_driveSpring;
    float m_driveDamper;
    float m_maxStretch;
    float m_massScale = 1;
    float m_connectedMassScale = 1;

    [Authored]
    public JointMotion MotionX { get => m_motionX; set => Set(ref m_motionX, value); }

    [Authored]
    public JointMotion MotionY { get => m_motionY; set => Set(ref m_motionY, value); }

    [Authored]
    public JointMotion MotionZ { get => m_motionZ; set => Set(ref m_motionZ, value); }

    [Authored]
    public JointMotion TurnX { get => m_turnX; set => Set(ref m_turnX, value); }

    [Authored]
    public JointMotion TurnY { get => m_turnY; set => Set(ref m_turnY, value); }

    [Authored]
    public JointMotion TurnZ { get => m_turnZ; set => Set(ref m_turnZ, value); }

    /// <summary>How far the anchors may part along limited axes.</summary>
    [Authored]
    public float LinearLimit { get => m_linearLimit; set => Set(ref m_linearLimit, value); }

    /// <summary>Force per unit beyond <see cref="LinearLimit"/>; 0 makes the limit hard.</summary>
    [Authored]
    public float LinearSpring { get => m_linearSpring; set => Set(ref m_linearSpring, value); }

    [Authored]
    public float LinearDamper { get => m_linearDamper; set => Set(ref m_linearDamper, value); }

    /// <summary>How far the bodies may turn either way about limited axes, in degrees.</summary>
    [Authored]
    public float AngularLimit { get => m_angularLimit; set => Set(ref m_angularLimit, value); }

    /// <summary>Torque per radian beyond <see cref="AngularLimit"/>; 0 makes the limit hard.</summary>
    [Authored]
    public float AngularSpring { get => m_angularSpring; set => Set(ref m_angularSpring, value); }

    [Authored]
    public float AngularDamper { get => m_angularDamper; set => Set(ref m_angularDamper, value); }

    /// <summary>Torque per radian that turns the bodies back to the pose in which the joint began to hold.</summary>
    [Authored]
    public float DriveSpring { get => m_driveSpring; set => Set(ref m_driveSpring, value); }

    [Authored]
    public float DriveDamper { get => m_driveDamper; set => Set(ref m_driveDamper, value); }

    /// <summary>However hard the pull, the anchors part no further than this; 0 for no limit.</summary>
    [Authored]
    public float MaxStretch { get => m_maxStretch; set => Set(ref m_maxStretch, value); }

    /// <summary>How many times lighter the body counts in the joint. Chains hold heavy loads if these count like links.</summary>
    [Authored]
    public float MassScale { get => m_massScale; set => Set(ref m_massScale, value); }

    [Authored]
    public float ConnectedMassScale { get => m_connectedMassScale; set => Set(ref m_connectedMassScale, value); }

    private protected override void SetUp(ref JointRules rules)
    {
        rules.MostOffset = new JVector(
            Reach(m_motionX, m_linearLimit), Reach(m_motionY, m_linearLimit), Reach(m_motionZ, m_linearLimit));
        rules.LeastOffset = -rules.MostOffset;
        if (HasLimit(m_motionX, m_motionY, m_motionZ)) rules.OffsetSpring = new JointRules.Spring(m_linearSpring, m_linearDamper);
        rules.MaxStretch = m_maxStretch;
        float turn = m_angularLimit * Angles.ToRadians;
        rules.MostTurn = new JVector(Reach(m_turnX, turn), Reach(m_turnY, turn), Reach(m_turnZ, turn));
        rules.LeastTurn = -rules.MostTurn;
        if (HasLimit(m_turnX, m_turnY, m_turnZ)) rules.TurnSpring = new JointRules.Spring(m_angularSpring, m_angularDamper);
        rules.Drive = new JointRules.Spring(m_driveSpring, m_driveDamper);
        (rules.MassScale1, rules.MassScale2) = (m_connectedMassScale, m_massScale);
    }

    static bool HasLimit(JointMotion x, JointMotion y, JointMotion z) =>
        x == JointMotion.Limited || y == JointMotion.Limited || z == JointMotion.Limited;

    static float Reach(JointMotion motion, float limit) => motion switch
    {
        JointMotion.Locked => 0,
        JointMotion.Limited => limit,
        _ => float.PositiveInfinity,
    };
}
