using Jitter2.Dynamics;
using Jitter2.LinearMath;

namespace Engine.Dynamics;

/// <summary>The solver's state of a joint: its rules, and the values computed for the current substep.</summary>
struct JointState
{
    /// <summary>
    /// The share of the last substep's impulses that driven joints, such as those of a taut rope, start with on slow machines, where the
    /// solver has few iterations. With all of them a swinging rope gains speed; 0.5 to 0.9 lets it come to rest. Elsewhere they keep all:
    /// otherwise a rope would slowly give way to a tower that leans on it.
    /// </summary>
    const float DrivenMemory = 0.8f;

    public JointRules Rules;

    AxisBlock m_offset;
    AxisBlock m_drive;

    JMatrix m_axes;
    JVector m_arm1;
    JVector m_arm2;

    public void ResetImpulses() => (m_offset, m_drive) = (default, default);

    public void Prepare(ref RigidBodyData body1, ref RigidBodyData body2, float seconds)
    {
        m_arm2 = JVector.Transform(Rules.Anchor2, body2.Orientation);
        var point = body2.Position + m_arm2;
        var offset = point - body1.Position - JVector.Transform(Rules.Anchor1, body1.Orientation);
        m_arm1 = point - body1.Position;
        var axes = body1.Orientation * Rules.Pose;
        m_axes = JMatrix.CreateFromQuaternion(axes);
        PrepareOffset(ref body1, ref body2, JVector.TransposedTransform(offset, m_axes), seconds);
        if (Rules.Drive != default)
        {
            PrepareDrive(ref body1, ref body2, axes.Conjugate() * body2.Orientation, seconds);
            if (Physics.HasFewIterations)
            {
                m_offset.Fade(DrivenMemory);
                m_drive.Fade(DrivenMemory);
            }
        }

        Push(ref body1, ref body2, m_offset.Impulse);
        Twist(ref body1, ref body2, m_drive.Impulse);
    }

    public void Solve(ref RigidBodyData body1, ref RigidBodyData body2)
    {
        if (m_drive.IsHolding) Twist(ref body1, ref body2, m_drive.Solve(TurnSpeed(body1, body2)));
        if (m_offset.IsHolding) Push(ref body1, ref body2, m_offset.Solve(OffsetSpeed(body1, body2)));
    }

    void PrepareOffset(ref RigidBodyData body1, ref RigidBodyData body2, JVector offset, float seconds)
    {
        var resistance = Resistance(body1, m_arm1) * Rules.MassScale1 + Resistance(body2, m_arm2) * Rules.MassScale2;
        var spring = Rules.Stretch;
        if (Rules.MaxStretch > 0 && offset.Length() > Rules.MaxStretch) spring = default;
        m_offset.Prepare(Along(resistance), offset, spring, seconds);
    }

    void PrepareDrive(ref RigidBodyData body1, ref RigidBodyData body2, JQuaternion turn, float seconds)
    {
        // Both signs mean the same turn, but only one takes the short way back.
        if (turn.W < 0) turn = -turn;
        var resistance = Along(
            body1.InverseInertiaWorld.ToMatrix() * Rules.MassScale1 + body2.InverseInertiaWorld.ToMatrix() * Rules.MassScale2);
        m_drive.Prepare(resistance, turn.ToVector(), Rules.Drive, seconds);
    }

    /// <summary>The inverse effective mass at the end of an arm.</summary>
    static JMatrix Resistance(in RigidBodyData body, in JVector arm)
    {
        var lever = JMatrix.CreateCrossProduct(arm);
        return JMatrix.CreateScale(body.InverseMassVector) - lever * body.InverseInertiaWorld.ToMatrix() * lever;
    }

    readonly JMatrix Along(in JMatrix matrix) => JMatrix.TransposedMultiply(m_axes, matrix) * m_axes;

    readonly JVector OffsetSpeed(in RigidBodyData body1, in RigidBodyData body2) => JVector.TransposedTransform(
        body2.Velocity + body2.AngularVelocity % m_arm2 - body1.Velocity - body1.AngularVelocity % m_arm1, m_axes);

    readonly JVector TurnSpeed(in RigidBodyData body1, in RigidBodyData body2) =>
        JVector.TransposedTransform(body2.AngularVelocity - body1.AngularVelocity, m_axes);

    readonly void Push(ref RigidBodyData body1, ref RigidBodyData body2, in JVector push)
    {
        var impulse = JVector.Transform(push, m_axes);
        body1.Velocity -= JVector.Multiply(impulse, body1.InverseMassVector) * Rules.MassScale1;
        body1.AngularVelocity -= JVector.Transform(m_arm1 % impulse, body1.InverseInertiaWorld) * Rules.MassScale1;
        body2.Velocity += JVector.Multiply(impulse, body2.InverseMassVector) * Rules.MassScale2;
        body2.AngularVelocity += JVector.Transform(m_arm2 % impulse, body2.InverseInertiaWorld) * Rules.MassScale2;
    }

    readonly void Twist(ref RigidBodyData body1, ref RigidBodyData body2, in JVector push)
    {
        var impulse = JVector.Transform(push, m_axes);
        body1.AngularVelocity -= JVector.Transform(impulse, body1.InverseInertiaWorld) * Rules.MassScale1;
        body2.AngularVelocity += JVector.Transform(impulse, body2.InverseInertiaWorld) * Rules.MassScale2;
    }
}
