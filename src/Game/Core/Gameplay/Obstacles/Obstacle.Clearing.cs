using System.Numerics;
using Engine.Loop;

namespace Core.Gameplay;

/// <summary>The ways in which a toy is cleared other than by a hit.</summary>
public partial class Obstacle
{
    /// <summary>The toy left the board; it is cleared and removed.</summary>
    public virtual void FallOff()
    {
        Complete();
        Owner.Destroy();
    }

    /// <summary>True if the toy goes on as a floating body.</summary>
    public virtual bool EnterWater(float impactSpeed, bool breakOnImpact, bool detonateExploders)
    {
        if (m_completed) return m_body != null;
        float strength = StrengthOf(impactSpeed);
        if (m_explodes && detonateExploders)
        {
            Explode(strength, impactSpeed);
            return false;
        }

        Complete();
        if (m_explodes || !breakOnImpact || m_common == null || m_common.BrokenPiecesRoot == null) return m_body != null;
        SpawnBroken(strength, burst: true, pierce: false);
        return false;
    }

    /// <summary>The sand takes the toy over as it falls. False if there is nothing that could sink in.</summary>
    public bool BeginSandLanding(out Vector3 velocity, out Vector3 angularVelocity, bool keepCollisions)
    {
        velocity = angularVelocity = Vector3.Zero;
        if (RendererRoot == null) return false;
        if (m_body != null)
        {
            (velocity, angularVelocity) = (m_body.Velocity, m_body.AngularVelocity);
            m_body.Velocity = m_body.AngularVelocity = Vector3.Zero;
            m_body.IsKinematic = true;
            m_body.IsInterpolated = false;
        }

        if (!keepCollisions) EndSandCollisions();
        return true;
    }

    public void EndSandCollisions() => LeavePhysics();

    /// <summary>Checks whether the toy sank into a table; the check repeats after it was lifted out.</summary>
    public void CheckStuckInTable()
    {
        TableCheckAt = float.MaxValue;
        if (m_tableContacts > 0 && m_body != null && !m_body.IsKinematic && TableRescue.LiftOutOfTable(m_body))
            TableCheckAt = (float)Time.PhysicsNow + TableCheckDelay;
    }

    /// <summary>Counts the toy as cleared. Idempotent.</summary>
    protected void Complete()
    {
        if (m_completed) return;
        m_completed = true;
        if (LevelController.Instance != null) LevelController.Instance.NotifyGroundHit(this);
    }

    /// <summary>Takes the toy out of all collisions.</summary>
    void LeavePhysics()
    {
        if (m_body != null) m_body.Destroy();
        foreach (var collider in CollidersBelow(includeInactive: false)) collider.Enabled = false;
        LeaveNeighbours();
    }
}
