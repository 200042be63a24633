using System.Numerics;
using Engine.Objects;

namespace Engine.Physics;

/// <summary>
/// A joint whose six axes are set one by one: three along which the anchors may part, three about which the bodies may
/// turn. The axes are those of this object when the joint begins to hold; angles count from that pose.
/// </summary>
public sealed class ConfigurableJoint : Joint
{
    [Authored]
    public JointMotion MotionX { get; set; }

    [Authored]
    public JointMotion MotionY { get; set; }

    [Authored]
    public JointMotion MotionZ { get; set; }

    [Authored]
    public JointMotion TurnX { get; set; }

    [Authored]
    public JointMotion TurnY { get; set; }

    [Authored]
    public JointMotion TurnZ { get; set; }

    /// <summary>How far the anchors may part along limited axes.</summary>
    [Authored]
    public float LinearLimit { get; set; }

    /// <summary>Force per unit beyond <see cref="LinearLimit"/>; 0 makes the limit hard.</summary>
    [Authored]
    public float LinearSpring { get; set; }

    [Authored]
    public float LinearDamper { get; set; }

    /// <summary>How far the bodies may turn either way about limited axes, in degrees.</summary>
    [Authored]
    public float AngularLimit { get; set; }

    /// <summary>Torque per radian beyond <see cref="AngularLimit"/>; 0 makes the limit hard.</summary>
    [Authored]
    public float AngularSpring { get; set; }

    [Authored]
    public float AngularDamper { get; set; }

    /// <summary>Torque per radian that turns the bodies back to the pose in which the joint began to hold.</summary>
    [Authored]
    public float DriveSpring { get; set; }

    [Authored]
    public float DriveDamper { get; set; }

    /// <summary>However hard the pull, the anchors part no further than this; 0 sets no such end.</summary>
    [Authored]
    public float MaxStretch { get; set; }

    /// <summary>How many times lighter than it is this body counts in the joint. Long chains hold a heavy load if it counts like a link.</summary>
    [Authored]
    public float MassScale { get; set; } = 1;

    [Authored]
    public float ConnectedMassScale { get; set; } = 1;
}
