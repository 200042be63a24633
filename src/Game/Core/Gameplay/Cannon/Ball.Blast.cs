using System.Diagnostics.CodeAnalysis;
using System.Numerics;
using Engine.Physics;

namespace Core.Gameplay;

/// <summary>The ball's push on what stands around the first toy it hits, and its way through toys that let it pass.</summary>
public sealed partial class Ball
{
    static readonly Collider[] s_blast = new Collider[1024];
    static readonly HashSet<Obstacle> s_touchGroup = [], s_pushed = [];

    [Authored] float m_firstContactExplosionForce = 3;
    [Authored] float m_firstContactExplosionRadius = 4;
    [Authored] float m_firstContactExplosionUpwards = 0.5f;

    /// <summary>More force if what was hit first explodes.</summary>
    [Authored] float m_firstContactExploderMultiplier = 1.5f;

    /// <summary>The share of a toy's braking that the ball feels as it passes through: little for a heavy one.</summary>
    [Authored] float m_punchThroughLoss = 1;

    /// <summary>Toys passed one after the other, without a stop.</summary>
    int m_punchesInRow;

    Obstacle? m_lastPunched;

    /// <summary>The physics step of the last punch-through.</summary>
    double m_punchStep = -1;

    /// <summary>The velocities after the last punch-through.</summary>
    Vector3 m_punchLinear, m_punchAngular;

    void BlastAround(Vector3 point, Obstacle hit)
    {
        float force = m_firstContactExplosionForce;
        if (BallController.Instance != null) force *= BallController.Instance.FirstContactForceMultiplier;
        if (hit.Explodes) force *= m_firstContactExploderMultiplier;
        float upwards = m_firstContactExplosionUpwards * LighterGameplay.UpwardsFactor;
        int count = Physics.OverlapSphere(point, m_firstContactExplosionRadius, s_blast, m_obstacleMask);
        bool groupOnly = Obstacle.MaintainContactGraph;
        if (groupOnly) Obstacle.CollectTouchGroup(hit, s_touchGroup);
        s_pushed.Add(hit);
        foreach (var collider in s_blast.AsSpan(0, count))
        {
            if (!TryGetObstacle(collider.Body, out var obstacle)) continue;
            if (groupOnly && !s_touchGroup.Contains(obstacle) || !s_pushed.Add(obstacle)) continue;
            collider.Body!.AddExplosion(force, point, m_firstContactExplosionRadius, upwards);
        }

        s_touchGroup.Clear();
        s_pushed.Clear();
        Array.Clear(s_blast, 0, count);
    }

    static bool TryGetObstacle(Rigidbody? body, [NotNullWhen(true)] out Obstacle? obstacle)
    {
        obstacle = body != null ? body.Get<Obstacle>() : null;
        return obstacle != null;
    }

    void PunchThrough(Obstacle obstacle)
    {
        if (m_rb == null) return;
        if (m_punchesInRow == 0 || obstacle != m_lastPunched)
        {
            bool isSameStep = m_punchStep == Engine.Loop.Time.PhysicsNow;
            var (linear, angular) = isSameStep ? (m_punchLinear, m_punchAngular) : (m_prevVelocity, m_prevAngularVelocity);
            float retention = float.Lerp(1, obstacle.PunchThroughRetention(++m_punchesInRow), m_punchThroughLoss);
            (m_lastPunched, m_punchStep) = (obstacle, Engine.Loop.Time.PhysicsNow);
            (m_punchLinear, m_punchAngular) = (linear * retention, angular * retention);
        }

        // Touching the same toy again costs nothing more.
        m_rb.Velocity = m_punchLinear;
        m_rb.AngularVelocity = m_punchAngular;
    }
}
