using Jitter2.LinearMath;

namespace Engine.Dynamics;

/// <summary>
/// A joint's limits and drives in the form that the solver needs. The first body is the connected one, and all is measured in its
/// axes: the second anchor's offset from the first, and the second body's rotation.
/// </summary>
struct JointRules
{
    public static readonly JointRules Free = new()
    {
        Axes1 = JQuaternion.Identity,
        Axes2 = JQuaternion.Identity,
        LeastOffset = new JVector(float.NegativeInfinity),
        MostOffset = new JVector(float.PositiveInfinity),
        LeastTurn = new JVector(float.NegativeInfinity),
        MostTurn = new JVector(float.PositiveInfinity),
        MassScale1 = 1,
        MassScale2 = 1,
    };

    // From the centre of mass, in the axes of each body.
    public JVector Anchor1, Anchor2;
    public JQuaternion Axes1, Axes2;

    /// <summary>The first axis always points from anchor to anchor, so that offsets along it are distances.</summary>
    public bool FollowsLine;

    public JVector LeastOffset, MostOffset;
    public Spring OffsetSpring;

    /// <summary>The hard limit of a spring's stretch; 0 for no limit.</summary>
    public float MaxStretch;

    /// <summary>In radians; the first axis is the one of twisting.</summary>
    public JVector LeastTurn, MostTurn;
    public Spring TurnSpring;

    /// <summary>Turns the bodies back to no turn at all.</summary>
    public Spring Drive;

    /// <summary>Radians a second about the first axis, and the strongest torque for it; 0 is no motor.</summary>
    public float MotorSpeed, MotorTorque;

    /// <summary>How many times lighter each body counts in the joint.</summary>
    public float MassScale1, MassScale2;

    /// <summary>A damped spring; without stiffness it is rigid.</summary>
    public record struct Spring(float Stiffness, float Damping);
}
