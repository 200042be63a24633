using System.Numerics;
using Jitter2.Dynamics;
using Jitter2.LinearMath;

namespace Engine.Physics;

/// <summary>Velocities, forces and sleep.</summary>
public sealed partial class Rigidbody
{
    /// <summary>Slower kinematic bodies than this stop; far below what a player could see.</summary>
    const float KinematicSleepSpeed = 1e-4f;

    Vector3 m_velocity;
    Vector3 m_angularVelocity;

    // Pushes that act during the coming step, as gains of speed per second.
    Vector3 m_acceleration;
    Vector3 m_angularAcceleration;
    Vector3 m_lastAcceleration;

    // The damping values last given to the solver, which are valid for one step length.
    (float Step, float Linear, float Angular) m_appliedDamping;

    /// <summary>Of the centre of mass. A kinematic body has the velocity of its last move.</summary>
    public Vector3 Velocity
    {
        get => Live != null ? Live.Solver.Velocity : m_velocity;
        set
        {
            if (m_isKinematic) return;
            if (Live != null) Live.Solver.Velocity = value;
            else m_velocity = value;
            if (value != default) WakeUp();
        }
    }

    /// <summary>In radians a second.</summary>
    public Vector3 AngularVelocity
    {
        get => Live != null ? Live.Solver.AngularVelocity : m_angularVelocity;
        set
        {
            if (m_isKinematic) return;
            if (Live != null) Live.Solver.AngularVelocity = value;
            else m_angularVelocity = value;
            if (value != default) WakeUp();
        }
    }

    /// <summary>The velocity of the point of the body that is there now.</summary>
    public Vector3 VelocityAt(Vector3 worldPoint) =>
        Velocity + Vector3.Cross(AngularVelocity, worldPoint - WorldCenterOfMass);

    public void AddForce(Vector3 force, ForceMode mode = ForceMode.Force)
    {
        if (!CanBePushed(force)) return;
        if (mode is ForceMode.Force or ForceMode.Impulse) force /= m_mass;
        if (mode is ForceMode.Force or ForceMode.Acceleration) m_acceleration += force;
        else Velocity += force;
    }

    /// <summary>A push at a point of the world, which also turns the body.</summary>
    public void AddForceAt(Vector3 force, Vector3 worldPoint, ForceMode mode = ForceMode.Force)
    {
        if (!CanBePushed(force)) return;
        AddForce(force, mode);
        // The lever turns the body as a force would, so a push that ignores the mass counts with it here.
        if (mode is ForceMode.Acceleration or ForceMode.VelocityChange) force *= m_mass;
        bool isLasting = mode is ForceMode.Force or ForceMode.Acceleration;
        AddTorque(Vector3.Cross(worldPoint - WorldCenterOfMass, force), isLasting ? ForceMode.Force : ForceMode.Impulse);
    }

    public void AddTorque(Vector3 torque, ForceMode mode = ForceMode.Force)
    {
        if (!CanBePushed(torque)) return;
        if (mode is ForceMode.Force or ForceMode.Impulse)
            torque = JVector.Transform(torque, Live!.Solver.Data.InverseInertiaWorld);
        if (mode is ForceMode.Force or ForceMode.Acceleration) m_angularAcceleration += torque;
        else AngularVelocity += torque;
    }

    /// <summary>
    /// Pushes the body away from a point, less the farther its surface is, down to nothing at the radius. The push comes
    /// from as far below the point as <paramref name="upwards"/> says, which throws things up.
    /// </summary>
    public void AddExplosion(float force, Vector3 center, float radius, float upwards = 0, ForceMode mode = ForceMode.Impulse)
    {
        if (Live == null || m_isKinematic) return;
        var nearest = NearestPoint(center);
        float distance = Vector3.Distance(nearest, center);
        if (radius > 0)
        {
            if (distance >= radius) return;
            force *= 1 - distance / radius;
        }

        var away = WorldCenterOfMass - (center - new Vector3(0, upwards, 0));
        if (away.LengthSquared() < 1e-12f) away = Vector3.UnitY;
        AddForceAt(Vector3.Normalize(away) * force, nearest, mode);
    }

    internal void ApplyKind(PhysicsBody live)
    {
        live.SetKind(m_isKinematic ? MotionType.Kinematic : MotionType.Dynamic);
        if (m_isKinematic) live.Solver.DeactivationThreshold = (KinematicSleepSpeed, KinematicSleepSpeed);
        else live.Solver.DeactivationThreshold = (PhysicsWorld.SleepSpeed, PhysicsWorld.SleepSpeed);
        (m_acceleration, m_angularAcceleration, m_hasTarget) = (default, default, false);
        if (m_isKinematic) return;
        (live.Solver.Velocity, live.Solver.AngularVelocity) = (m_velocity, m_angularVelocity);
        (m_velocity, m_angularVelocity) = (default, default);
    }

    /// <summary>Applies pending forces before the step. The solver itself would apply them one step late.</summary>
    internal void BeforeStep(float seconds, float substep)
    {
        var solver = Live!.Solver;
        ref var data = ref solver.Data;
        if (m_isKinematic)
        {
            StartMove(solver, seconds);
            return;
        }

        var lasting = LastingPart(m_acceleration, m_lastAcceleration);
        data.Velocity += (m_acceleration - lasting) * seconds;
        data.DeltaVelocity = (lasting + (UsesGravity ? Physics.Gravity : default)) * substep;
        data.DeltaAngularVelocity = m_angularAcceleration * substep;
        m_lastAcceleration = m_acceleration;
        (m_acceleration, m_angularAcceleration) = (default, default);
        solver.AffectedByGravity = UsesGravity;
        Limit(ref data);
        ApplyDamping(solver, seconds);
        if (IsSwept) Sweeps.Run(Live, seconds);
    }

    /// <summary>
    /// A force that persists from step to step is spread over the substeps, like gravity, so that the two can cancel. A new force
    /// acts from the step's start, as a moving table's new speed does, so toys pushed along with it stay put.
    /// </summary>
    static Vector3 LastingPart(Vector3 push, Vector3 lastPush)
    {
        float common = Vector3.Dot(push, lastPush);
        return common > 0 ? push * MathF.Min(1, common / push.LengthSquared()) : default;
    }

    void ApplyDamping(RigidBody solver, float seconds)
    {
        var damping = (seconds, LinearDamping, AngularDamping);
        if (damping == m_appliedDamping) return;
        m_appliedDamping = damping;
        solver.Damping = (Math.Clamp(LinearDamping * seconds, 0, 1), Math.Clamp(AngularDamping * seconds, 0, 1));
    }

    void Limit(ref RigidBodyData data)
    {
        float speed = data.Velocity.LengthSquared();
        if (speed > MaxLinearSpeed * MaxLinearSpeed) data.Velocity *= MaxLinearSpeed / MathF.Sqrt(speed);
        float turn = data.AngularVelocity.LengthSquared();
        if (turn > MaxAngularSpeed * MaxAngularSpeed) data.AngularVelocity *= MaxAngularSpeed / MathF.Sqrt(turn);
    }

    bool CanBePushed(Vector3 push)
    {
        if (Live == null || m_isKinematic || push == default) return false;
        WakeUp();
        return true;
    }

    Vector3 NearestPoint(Vector3 point)
    {
        var nearest = WorldCenterOfMass;
        float least = float.PositiveInfinity;
        foreach (var collider in Live!.Colliders)
        {
            if (collider.IsTrigger) continue;
            var candidate = collider.ClosestPoint(point);
            float distance = Vector3.DistanceSquared(candidate, point);
            if (distance < least) (nearest, least) = (candidate, distance);
        }

        return nearest;
    }
}
