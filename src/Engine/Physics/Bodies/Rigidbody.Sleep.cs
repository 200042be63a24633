using System.Numerics;
using Jitter2.Dynamics;

namespace Engine.Physics;

/// <summary>Sleeping: resting bodies fall asleep after a second, an island at a time, and cost nothing until woken.</summary>
public sealed partial class Rigidbody
{
    bool m_isSleepAsked;

    public bool IsSleeping => Live != null && (m_isSleepAsked || !Live.Solver.IsActive);

    /// <summary>Stops the body until something touches or pushes it.</summary>
    public void Sleep()
    {
        if (Live == null || IsSleeping) return;
        ref var data = ref Live.Solver.Data;
        (data.Velocity, data.AngularVelocity) = (Vector3.Zero, Vector3.Zero);
        (m_acceleration, m_angularAcceleration) = (default, default);
        m_isSleepAsked = true;
        PhysicsWorld.Prepare(this);
    }

    public void WakeUp()
    {
        if (Live == null) return;
        m_isSleepAsked = false;
        Live.Solver.SetActivationState(true);
        if (!Live.Solver.IsActive) PhysicsWorld.Prepare(this);
    }

    /// <summary>
    /// The solver puts whole islands to sleep. If all of this island want to rest, they do at once; if not, this body stays awake
    /// with the others.
    /// </summary>
    internal void FallAsleep(float substep)
    {
        if (!m_isSleepAsked || Live == null) return;
        m_isSleepAsked = false;
        var island = Live.Solver.Island;
        foreach (var solver in island.Bodies)
        {
            if (solver.IsActive && solver != Live.Solver && !WantsToSleep(solver)) return;
        }

        PhysicsWorld.Solver.ForceSleepIsland(island);

        // A body woken in the middle of a step needs gravity applied at once, or its contacts would lift it.
        foreach (var solver in island.Bodies)
        {
            if (solver.AffectedByGravity) solver.Data.DeltaVelocity = PhysicsWorld.Solver.Gravity * substep;
        }
    }

    static bool WantsToSleep(RigidBody solver)
    {
        var body = ((PhysicsBody)solver.Tag!).Component;
        return ReferenceEquals(body, null) || body.m_isSleepAsked || (body.m_isKinematic && !body.m_isMoving);
    }
}
