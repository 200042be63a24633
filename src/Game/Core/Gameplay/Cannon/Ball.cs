using System.Numerics;
using Engine.Drawing;
using Engine.Loop;
using Engine.Physics;

namespace Core.Gameplay;

/// <summary>
/// What the cannon fires: a normal ball, a big one, or the piercing rocket. It controls its own speed after hits, pushes the toys
/// around the first one that it hits, and destroys itself.
/// </summary>
public sealed partial class Ball : Component
{
    const float MaxImpactScale = 8;

    /// <summary>A gap between ball and floor at which the ball grows to its own radius again.</summary>
    const float FloorRestoreMargin = 0.1f;

    /// <summary>Set by <see cref="Launch"/>.</summary>
    bool m_launched;

    Rigidbody? m_rb;
    SphereCollider? m_sphere;

    /// <summary>The collider's radius before the cannon reduced it.</summary>
    float m_authoredRadius;

    bool m_floorRadiusRestored;
    int m_groundMask, m_obstacleMask, m_debrisMask, m_pinataMask;

    /// <summary>The velocities before this step's hits.</summary>
    Vector3 m_prevVelocity, m_prevAngularVelocity;

    /// <summary>A bouncer makes the next hit count for more.</summary>
    float m_impactScale = 1;

    float m_pendingImpactScale;
    bool m_impactScaleSpent;

    /// <summary>Multiplies the push that the ball gives to what it hits.</summary>
    public float ImpactScale => m_impactScale;

    /// <summary>No toy was hit before this physics step.</summary>
    public bool IsFirstObstacleHit => m_obstacleHitsAtStepStart == 0;

    public override void OnCreate()
    {
        m_rb = Get<Rigidbody>();
        if (m_rb != null) m_rb.ReceivesContactsFirst = true;
        m_sphere = Get<SphereCollider>();
        m_authoredRadius = m_sphere != null ? m_sphere.Radius : 0;
        m_groundMask = Layers.Mask("Ground");
        m_obstacleMask = Layers.Mask("Obstacle");
        m_debrisMask = Layers.Mask("BrokenPieces");
        m_pinataMask = Layers.Mask("Pinata");
        m_normalTrail = Owner.GetBelow<TrailRenderer>(includeInactive: true);
    }

    /// <summary>Called by the cannon once the body has its velocity.</summary>
    public void Launch(Vector3 velocity)
    {
        if (m_launched) return;
        m_launched = true;
        if (m_piercing != null && velocity.LengthSquared() > 1e-4f) BeginLine(velocity);
        StartRoutine(LiveAndFade());
    }

    public override void OnPhysicsStep()
    {
        RestoreFloorRadius();
        StepImpactScale();
        if (m_holdingLine) StepLine();
        if (m_rb != null) (m_prevVelocity, m_prevAngularVelocity) = (m_rb.Velocity, m_rb.AngularVelocity);
        m_obstacleHitsAtStepStart = m_obstacleHits;
        if (m_bouncerTrailUntil > 0 && Time.Now >= m_bouncerTrailUntil) EndBouncerTrail();
    }

    public override void OnDestroy() => ReleaseWorldGravity();

    /// <summary>From the next physics step until a toy used it, hits count for more.</summary>
    public void ArmImpactBoost(float scale) => m_pendingImpactScale = Math.Clamp(scale, 1, MaxImpactScale);

    public void NotifyImpactBoostUsed() => m_impactScaleSpent = true;

    void StepImpactScale()
    {
        if (m_pendingImpactScale > 0)
            (m_impactScale, m_pendingImpactScale, m_impactScaleSpent) = (m_pendingImpactScale, 0, false);
        else if (m_impactScaleSpent) (m_impactScale, m_impactScaleSpent) = (1, false);
    }

    /// <summary>A small ball hits what the player aims at; on the floor it has to lie as large as it looks.</summary>
    void RestoreFloorRadius()
    {
        if (!m_launched || m_floorRadiusRestored || m_sphere == null || m_rb == null) return;
        if (m_sphere.Radius < m_authoredRadius)
        {
            float fall = MathF.Max(-m_rb.Velocity.Y, 0) * Time.PhysicsStep;
            float reach = FloorRestoreMargin + WorldScale() * m_authoredRadius + fall;
            if (!Physics.Raycast(m_rb.Position, -Vector3.UnitY, reach, m_groundMask)) return;
            m_sphere.Radius = m_authoredRadius;
        }

        m_floorRadiusRestored = true;
    }

    float WorldScale()
    {
        var scale = Vector3.Abs(Owner.LossyScale);
        return MathF.Max(scale.X, MathF.Max(scale.Y, scale.Z));
    }

    float WorldRadius => m_sphere != null ? m_sphere.Radius * WorldScale() : 0;
}
