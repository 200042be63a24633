using System.Numerics;
using Engine.Loop;
using Engine.Physics;

namespace Core.Gameplay;

/// <summary>Keeps the swinging body upright on its rope, facing the player and off the camera, and brings it back.</summary>
public sealed partial class Pinata
{
    // Turns the body in line with the end of the rope.
    [Authored] float m_tiltStiffness = 60;
    [Authored] float m_tiltDampingRatio = 1;

    // Turns it back to where it faced.
    [Authored] float m_yawStiffness = 40;
    [Authored] float m_yawDampingRatio = 1;

    /// <summary>In radians a second.</summary>
    [Authored] float m_maxSpin = 3;

    /// <summary>Acceleration towards the rest position, applied once per hit.</summary>
    [Authored] float m_returnAccel = 28;

    [Authored] float m_returnBrake = 2.5f;
    [Authored] float m_returnBoostDuration = 0.5f;

    /// <summary>No return boost within this distance of the rest position.</summary>
    [Authored] float m_returnBoostMinDistance = 2;

    /// <summary>How far the body may swing towards the camera before it is pushed back.</summary>
    [Authored] float m_cameraGuardDistance = 2;

    [Authored] float m_cameraGuardStiffness = 200;
    [Authored] float m_cameraGuardDamping = 24;

    Vector3 m_restHeading;

    /// <summary>The rest position in the space of the body's parent, which may move.</summary>
    Vector3 m_restLocal;

    /// <summary>The up direction in the body's local space.</summary>
    Vector3 m_restUpLocal;

    float m_returnBoostLeft;
    bool m_returnAssistArmed;

    Vector3 RestPosition
    {
        get
        {
            var parent = m_body.Owner.Parent;
            return parent != null ? parent.ToWorld(m_restLocal) : m_restLocal;
        }
    }

    public override void OnPhysicsStep()
    {
        if (m_body.IsKinematic || Physics.IsSteppedByScript) return;
        ApplyTiltSpring();
        ApplyYawSpring();
        ApplyReturnBoost();
        ApplyCameraGuard();
    }

    void RememberRest()
    {
        var body = m_body.Owner;
        m_restHeading = Heading(body.Forward);
        m_restLocal = body.LocalPosition;
        m_restUpLocal = Vector3.Transform(Vector3.UnitY, Quaternion.Conjugate(body.Rotation));
        m_body.MaxAngularSpeed = m_maxSpin;
    }

    /// <summary>Leaves rotation about the rope to the yaw spring.</summary>
    void ApplyTiltSpring()
    {
        var end = m_rope.GetEndSegment(1);
        if (m_tiltStiffness <= 0 || end == null) return;
        var along = Vector3.Transform(Vector3.UnitY, end.Rotation);
        var up = Vector3.Transform(m_restUpLocal, m_body.Rotation);
        var axis = Vector3.Cross(up, along);
        float sine = axis.Length();
        var push = sine > 1e-4f ? axis / sine * (MathF.Atan2(sine, Vector3.Dot(along, up)) * m_tiltStiffness) : Vector3.Zero;
        var turn = m_body.AngularVelocity - end.AngularVelocity;
        turn -= Vector3.Dot(turn, along) * along;
        m_body.AddTorque(push - turn * Damping(m_tiltStiffness, m_tiltDampingRatio), ForceMode.Acceleration);
    }

    void ApplyYawSpring()
    {
        var heading = Heading(Vector3.Transform(Vector3.UnitZ, m_body.Rotation));
        if (m_yawStiffness <= 0 || m_restHeading == default || heading == default) return;
        float angle = MathF.Atan2(Vector3.Cross(heading, m_restHeading).Y, Vector3.Dot(heading, m_restHeading));
        float push = angle * m_yawStiffness - m_body.AngularVelocity.Y * Damping(m_yawStiffness, m_yawDampingRatio);
        m_body.AddTorque(new Vector3(0, push, 0), ForceMode.Acceleration);
    }

    void ApplyReturnBoost()
    {
        if (m_returnAccel <= 0 || m_returnBoostDuration <= 0) return;
        var way = RestPosition - m_body.Position;
        float distance = way.Length();
        if (distance < 1e-4f) return;
        way /= distance;
        bool isReturning = distance >= m_returnBoostMinDistance && Vector3.Dot(m_body.Velocity, way) > 0;
        if (m_returnBoostLeft <= 0)
        {
            if (!isReturning || !m_returnAssistArmed) return;
            m_returnBoostLeft = m_returnBoostDuration;
            m_returnAssistArmed = false;
        }

        m_returnBoostLeft -= Time.PhysicsStep;
        var push = AlongSwing(way);
        float acceleration = -m_returnBrake * Vector3.Dot(m_body.Velocity, push) + (isReturning ? m_returnAccel : 0);
        m_body.Velocity = Capped(m_body.Velocity + push * (acceleration * Time.PhysicsStep));
    }

    /// <summary>Removes the component along the rope, which would only stretch it.</summary>
    Vector3 AlongSwing(Vector3 direction)
    {
        if (m_ropeAnchorA == null) return direction;
        var rope = m_ropeAnchorA.Position - m_body.Position;
        if (rope.LengthSquared() > NoDirection) rope = Vector3.Normalize(rope);
        var swing = direction - Vector3.Dot(direction, rope) * rope;
        return swing.LengthSquared() > NoDirection ? Vector3.Normalize(swing) : direction;
    }

    /// <summary>The camera looks along the z axis.</summary>
    void ApplyCameraGuard()
    {
        if (m_cameraGuardDistance <= 0 || m_cameraGuardStiffness <= 0) return;
        float excess = RestPosition.Z - m_cameraGuardDistance - m_body.Position.Z;
        if (excess <= 0) return;
        float push = excess * m_cameraGuardStiffness - MathF.Min(m_body.Velocity.Z, 0) * m_cameraGuardDamping;
        m_body.AddForce(new Vector3(0, 0, push), ForceMode.Acceleration);
    }

    static float Damping(float stiffness, float ratio) => 2 * ratio * MathF.Sqrt(stiffness);

    /// <summary>The horizontal heading of a direction; zero if it points straight up or down.</summary>
    static Vector3 Heading(Vector3 forward)
    {
        forward.Y = 0;
        return forward.LengthSquared() < NoDirection ? default : Vector3.Normalize(forward);
    }
}
