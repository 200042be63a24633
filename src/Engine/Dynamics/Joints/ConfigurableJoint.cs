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
    [Authored] public JointMotion MotionX { get; set { if (Set(ref field, value)) NoteChange(); } }

    [Authored] public JointMotion MotionY { get; set { if (Set(ref field, value)) NoteChange(); } }

    [Authored] public JointMotion MotionZ { get; set { if (Set(ref field, value)) NoteChange(); } }

    [Authored] public JointMotion TurnX { get; set { if (Set(ref field, value)) NoteChange(); } }

    [Authored] public JointMotion TurnY { get; set { if (Set(ref field, value)) NoteChange(); } }

    [Authored] public JointMotion TurnZ { get; set { if (Set(ref field, value)) NoteChange(); } }

    /// <summary>How far the anchors may part along limited axes.</summary>
    [Authored] public float LinearLimit { get; set { if (Set(ref field, value)) NoteChange(); } }

    /// <summary>Force per unit beyond <see cref="LinearLimit"/>; 0 makes the limit hard.</summary>
    [Authored] public float LinearSpring { get; set { if (Set(ref field, value)) NoteChange(); } }

    [Authored] public float LinearDamper { get; set { if (Set(ref field, value)) NoteChange(); } }

    /// <summary>How far the bodies may turn either way about limited axes, in degrees.</summary>
    [Authored] public float AngularLimit { get; set { if (Set(ref field, value)) NoteChange(); } }

    /// <summary>Torque per radian beyond <see cref="AngularLimit"/>; 0 makes the limit hard.</summary>
    [Authored] public float AngularSpring { get; set { if (Set(ref field, value)) NoteChange(); } }

    [Authored] public float AngularDamper { get; set { if (Set(ref field, value)) NoteChange(); } }

    /// <summary>Torque per radian that turns the bodies back to the pose in which the joint began to hold.</summary>
    [Authored] public float DriveSpring { get; set { if (Set(ref field, value)) NoteChange(); } }

    [Authored] public float DriveDamper { get; set { if (Set(ref field, value)) NoteChange(); } }

    /// <summary>However hard the pull, the anchors part no further than this; 0 for no limit.</summary>
    [Authored] public float MaxStretch { get; set { if (Set(ref field, value)) NoteChange(); } }

    /// <summary>How many times lighter the body counts in the joint. Chains hold heavy loads if these count like links.</summary>
    [Authored] public float MassScale { get; set { if (Set(ref field, value)) NoteChange(); } } = 1;

    [Authored]
    public float ConnectedMassScale { get; set { if (Set(ref field, value)) NoteChange(); } } = 1;

    private protected override void SetUp(ref JointRules rules)
    {
        rules.MostOffset = new JVector(
            Reach(MotionX, LinearLimit), Reach(MotionY, LinearLimit), Reach(MotionZ, LinearLimit));
        rules.LeastOffset = -rules.MostOffset;
        if (HasLimit(MotionX, MotionY, MotionZ)) rules.OffsetSpring = new JointRules.Spring(LinearSpring, LinearDamper);
        rules.MaxStretch = MaxStretch;
        float turn = AngularLimit * Angles.ToRadians;
        rules.MostTurn = new JVector(Reach(TurnX, turn), Reach(TurnY, turn), Reach(TurnZ, turn));
        rules.LeastTurn = -rules.MostTurn;
        if (HasLimit(TurnX, TurnY, TurnZ)) rules.TurnSpring = new JointRules.Spring(AngularSpring, AngularDamper);
        rules.Drive = new JointRules.Spring(DriveSpring, DriveDamper);
        (rules.MassScale1, rules.MassScale2) = (ConnectedMassScale, MassScale);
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
