using System.Collections;
using System.Diagnostics.CodeAnalysis;
using System.Numerics;
using Engine.Drawing;
using Engine.Dynamics;
using Engine.Loop;
using Engine.Maths;
using Foundation.Feedbacks;

namespace Core.Gameplay;

/// <summary>
/// What the cannon fires: a normal ball, a big one, or the piercing rocket. It controls its own speed after hits, pushes the toys
/// around the first one that it hits, and destroys itself.
/// </summary>
public sealed class Ball : Component
{
    const float MaxImpactScale = 8;

    /// <summary>A gap between ball and floor at which the ball grows to its own radius again.</summary>
    const float FloorRestoreMargin = 0.1f;

    /// <summary>A ball this slow is about to end.</summary>
    const float SlowSpeed = 2;

    const float SlowSeconds = 2;

    /// <summary>Seconds that a rocket gets beyond the moment when it should have landed.</summary>
    const float LandingGrace = 0.25f;

    static readonly Collider[] s_blast = new Collider[1024];
    static readonly HashSet<Obstacle> s_touchGroup = [], s_pushed = [];

    [Authored] SceneObject? m_firstImpactVfx;
    [Authored] Feedback? m_firstImpactFeedback;

    /// <summary>For hits of anything but toys.</summary>
    [Authored] Feedback? m_groundHitFeedback;

    /// <summary>The share of speed left after the first hit, the second, and so on; the last serves all that follow.</summary>
    [Authored] List<float> m_hitVelocityRetention = [0.5f, 0.8f, 0.8f, 0.8f];

    /// <summary>Slower balls lose no speed.</summary>
    [Authored] float m_minSpeedToDecay = 10;

    [Authored] float m_firstContactExplosionForce = 3;
    [Authored] float m_firstContactExplosionRadius = 4;
    [Authored] float m_firstContactExplosionUpwards = 0.5f;

    /// <summary>More force if what was hit first explodes.</summary>
    [Authored] float m_firstContactExploderMultiplier = 1.5f;

    /// <summary>The share of a toy's braking that the ball feels as it passes through: little for a heavy one.</summary>
    [Authored] float m_punchThroughLoss = 1;

    [Authored] Material? m_transparentMaterial;

    /// <summary>Shows the ball; it fades in <see cref="m_transparentMaterial"/>.</summary>
    [Authored] MeshRenderer? m_transparentRenderer;

    /// <summary>Seconds of flight.</summary>
    [Authored] float m_lifetime = 3;

    /// <summary>Beyond this z there is nothing left to hit.</summary>
    [Authored] float m_maxZ = 15;

    [Authored] float m_fadeDuration = 0.5f;

    /// <summary>Overrides the water's default splash.</summary>
    [Authored] WaterSplash? m_waterSplash;

    /// <summary>A rocket's smoke.</summary>
    [Authored] SceneObject? m_exhaust;

    /// <summary>Set by <see cref="Launch"/>.</summary>
    bool m_launched;

    Rigidbody? m_rb;
    SphereCollider? m_sphere;
    BallTrails m_trails = null!;

    /// <summary>Only a rocket has one.</summary>
    PiercingFlight? m_piercing;

    /// <summary>The collider's radius before the cannon reduced it.</summary>
    float m_authoredRadius;

    bool m_floorRadiusRestored;
    int m_groundMask, m_obstacleMask;

    /// <summary>The velocities before this step's hits.</summary>
    Vector3 m_prevVelocity, m_prevAngularVelocity;

    /// <summary>A bouncer makes the next hit count for more.</summary>
    float m_impactScale = 1;

    float m_pendingImpactScale;
    bool m_impactScaleSpent;

    int m_hits;

    /// <summary>Toys that the rocket went through count, too.</summary>
    int m_obstacleHits;

    int m_obstacleHitsAtStepStart;
    bool m_firstImpactPlayed;

    /// <summary>Toys passed one after the other, without a stop.</summary>
    int m_punchesInRow;

    Obstacle? m_lastPunched;

    /// <summary>The physics step of the last punch-through.</summary>
    double m_punchStep = -1;

    /// <summary>The velocities after the last punch-through.</summary>
    Vector3 m_punchLinear, m_punchAngular;

    /// <summary>It has touched the floor, and reaches no table from there.</summary>
    bool m_isDown;

    bool m_inWater;
    bool m_sunkOffscreen;

    /// <summary>Multiplies the push that the ball gives to what it hits.</summary>
    public float ImpactScale => m_impactScale;

    /// <summary>No toy was hit before this physics step.</summary>
    public bool IsFirstObstacleHit => m_obstacleHitsAtStepStart == 0;

    /// <summary>It flies or rolls where it can still hit a toy.</summary>
    public bool IsInPlay =>
        m_launched && !m_isDown && !m_inWater && Owner.Position.Z <= m_maxZ && m_rb != null && m_rb.Velocity.Length() > SlowSpeed;

    public Material? TransparentMaterial => m_transparentMaterial;

    public MeshRenderer? TransparentRenderer => m_transparentRenderer;

    public MeshRenderer? BodyRenderer => m_transparentRenderer;

    public WaterSplash? WaterSplash => m_waterSplash;

    internal float WorldRadius => m_sphere != null ? m_sphere.Radius * WorldScale() : 0;

    /// <summary>A direction raised by an angle.</summary>
    public static Vector3 LiftLine(Vector3 direction, float degrees)
    {
        var axis = Vector3.Cross(Vector3.UnitY, direction);
        if (degrees <= 0 || axis.LengthSquared() < 1e-6f) return direction;
        return Vector3.Transform(direction, Quaternion.CreateFromAxisAngle(Vector3.Normalize(axis), -degrees * Angles.ToRadians));
    }

    /// <summary>Makes the ball a rocket, before its launch.</summary>
    public void ConfigurePiercing(PiercingSettings settings) => m_piercing = new PiercingFlight(this, settings);

    /// <summary>What the player tapped, for a rocket.</summary>
    public void SetStraightTarget(Vector3 target)
    {
        if (m_piercing != null) m_piercing.Target = target;
    }

    public override void OnCreate()
    {
        m_rb = Get<Rigidbody>();
        if (m_rb != null) m_rb.ReceivesContactsFirst = true;
        m_sphere = Get<SphereCollider>();
        m_authoredRadius = m_sphere != null ? m_sphere.Radius : 0;
        m_groundMask = Layers.Mask("Ground");
        m_obstacleMask = Layers.Mask("Obstacle");
        m_trails = new BallTrails(Owner);
        if (m_transparentRenderer != null && m_transparentMaterial != null) m_transparentRenderer.Prepare(m_transparentMaterial);
    }

    /// <summary>Called by the cannon once the body has its velocity.</summary>
    public void Launch(Vector3 velocity)
    {
        if (m_launched) return;
        m_launched = true;
        if (m_rb != null && velocity.LengthSquared() > 1e-4f) m_piercing?.Begin(m_rb, m_sphere, velocity);
        StartRoutine(LiveAndFade());
    }

    public override void OnPhysicsStep()
    {
        RestoreFloorRadius();
        StepImpactScale();
        if (m_piercing is { HoldsLine: true } && m_rb != null) m_piercing.Step(m_rb);
        if (m_rb != null) (m_prevVelocity, m_prevAngularVelocity) = (m_rb.Velocity, m_rb.AngularVelocity);
        m_obstacleHitsAtStepStart = m_obstacleHits;
        m_trails.Step();
    }

    public override void OnDestroy() => m_piercing?.ReleaseGravity();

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

    /// <summary>From the next physics step until a toy used it, hits count for more.</summary>
    public void ArmImpactBoost(float scale) => m_pendingImpactScale = Math.Clamp(scale, 1, MaxImpactScale);

    public void NotifyImpactBoostUsed() => m_impactScaleSpent = true;

    void StepImpactScale()
    {
        if (m_pendingImpactScale > 0)
            (m_impactScale, m_pendingImpactScale, m_impactScaleSpent) = (m_pendingImpactScale, 0, false);
        else if (m_impactScaleSpent) (m_impactScale, m_impactScaleSpent) = (1, false);
    }

    public override void OnContactBegin(in Contact contact)
    {
        if (!m_launched || m_piercing is { HasExploded: true }) return;
        var first = contact.Points[0];
        if (m_piercing != null && m_piercing.ExplodesOn(contact.Other.Owner.Layer))
        {
            m_piercing.Explode(first.Position, first.Normal);
            return;
        }

        bool showsFirstImpact = m_hits == 0 && !m_firstImpactPlayed && m_firstImpactVfx != null;
        if (showsFirstImpact) PlayFirstImpact(first.Position, Angles.LookRotation(first.Normal, Vector3.UnitY));
        m_hits++;
        if (TryGetObstacle(contact.OtherBody, out var obstacle))
        {
            if (HitObstacle(obstacle, contact)) return;
        }
        else
        {
            m_punchesInRow = 0;
            m_isDown |= Layers.Contains(m_groundMask, contact.Other.Owner.Layer);
            m_piercing?.HitScenery(m_rb);
            if (!showsFirstImpact) m_groundHitFeedback?.Play();
        }

        LoseSpeed();
    }

    /// <returns>True if the ball keeps the speed that it has now.</returns>
    bool HitObstacle(Obstacle obstacle, in Contact contact)
    {
        var first = contact.Points[0];
        if (m_obstacleHits++ == 0) BlastAround(first.Position, obstacle);
        if (obstacle.BallPunchesThrough(contact.RelativeVelocity.Length() * m_impactScale))
        {
            PunchThrough(obstacle);
            return true;
        }

        m_punchesInRow = 0;
        if (obstacle is not Bouncer bouncer) return false;
        bool bounced = m_rb != null && bouncer.TryBounceBall(m_rb, m_prevVelocity, first, anyFace: m_piercing != null);
        BeginBouncerEncounter(bouncer);
        return bounced;
    }

    /// <summary>A rocket that touches a bouncer is thrown back like a normal ball.</summary>
    public void BeginBouncerEncounter(Bouncer bouncer) => m_piercing?.Meet(bouncer);

    void LoseSpeed()
    {
        int count = m_hitVelocityRetention.Count;
        float retention = count > 0 ? m_hitVelocityRetention[Math.Min(m_hits, count) - 1] : 1;
        if (retention >= 1 || m_rb == null || m_rb.Velocity.Length() <= m_minSpeedToDecay) return;
        m_rb.Velocity *= retention;
        m_rb.AngularVelocity *= retention;
    }

    /// <summary>Pushes the toys around the first one that was hit.</summary>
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

    /// <summary>The toy lets the ball pass, which only loses some of its speed.</summary>
    void PunchThrough(Obstacle obstacle)
    {
        if (m_rb == null) return;
        if (m_punchesInRow == 0 || obstacle != m_lastPunched)
        {
            bool isSameStep = m_punchStep == Time.PhysicsNow;
            var (linear, angular) = isSameStep ? (m_punchLinear, m_punchAngular) : (m_prevVelocity, m_prevAngularVelocity);
            float retention = float.Lerp(1, obstacle.PunchThroughRetention(++m_punchesInRow), m_punchThroughLoss);
            (m_lastPunched, m_punchStep) = (obstacle, Time.PhysicsNow);
            (m_punchLinear, m_punchAngular) = (linear * retention, angular * retention);
        }

        // Touching the same toy again costs nothing more.
        m_rb.Velocity = m_punchLinear;
        m_rb.AngularVelocity = m_punchAngular;
    }

    /// <summary>The rocket went through a toy. Physics reports no contact for that.</summary>
    internal void NotifyPierced(Vector3 point, Quaternion facing)
    {
        if (!m_firstImpactPlayed) PlayFirstImpact(point, facing);
        m_obstacleHits++;
    }

    internal void NotifyExploded()
    {
        if (!m_firstImpactPlayed) PlayFirstImpactFeedback();
    }

    void PlayFirstImpact(Vector3 point, Quaternion facing)
    {
        Vfx.SpawnTransient(m_firstImpactVfx, point, facing);
        PlayFirstImpactFeedback();
    }

    /// <summary>A rocket has its own camera shake strength.</summary>
    void PlayFirstImpactFeedback()
    {
        m_firstImpactPlayed = true;
        if (m_firstImpactFeedback == null) return;
        if (m_piercing == null)
        {
            m_firstImpactFeedback.Play();
            return;
        }

        m_firstImpactFeedback.Play(1, Feedback.Type.Sfx | Feedback.Type.Haptic);
        m_firstImpactFeedback.Play(m_piercing.Settings.ImpactShakeStrength, Feedback.Type.CameraShake);
    }

    /// <summary>Shows for some seconds that a bouncer threw the ball.</summary>
    public void PlayBouncerTrail(SceneObject? template, float duration) => m_trails.PlayBouncerTrail(template, duration);

    /// <summary>The water takes over until it has swallowed the ball.</summary>
    public void EnterWater()
    {
        m_trails.HideAll();
        m_inWater = true;
        if (m_launched && m_piercing is { HasExploded: false }) m_piercing.EnterWater(m_rb);
    }

    public void NotifySunkOffscreen() => m_sunkOffscreen = true;

    /// <summary>Whether the rocket will hit ground or water and explode there, and in how many seconds.</summary>
    public bool RocketLandsAhead(out float eta)
    {
        eta = 0;
        return m_rb != null && m_piercing != null && m_piercing.LandsAhead(m_rb, out eta);
    }

    IEnumerator LiveAndFade()
    {
        float age = 0, slowFor = 0, landsAt = 0;
        bool hasLookedForLanding = false;
        while (true)
        {
            yield return null;
            age += Time.Delta;
            slowFor = m_rb != null && m_rb.Velocity.Length() <= SlowSpeed ? slowFor + Time.Delta : 0;
            if (m_inWater && WaterSurface.Instance != null)
            {
                if (m_sunkOffscreen) break;
                continue;
            }

            if (age < m_lifetime && Owner.Position.Z <= m_maxZ && slowFor < SlowSeconds) continue;
            if (m_piercing != null && !hasLookedForLanding)
            {
                hasLookedForLanding = true;
                if (RocketLandsAhead(out float eta)) landsAt = age + eta + LandingGrace;
            }

            if (age >= landsAt) break;
        }

        yield return Fade();
        ReleaseExhaust();
        Owner.Destroy();
    }

    IEnumerator Fade()
    {
        float duration = m_fadeDuration, exhaustStop = float.PositiveInfinity;
        if (m_piercing != null)
        {
            (duration, exhaustStop) = (m_piercing.Settings.FadeOutDuration, m_piercing.Settings.ExhaustStopDelay);
            m_trails.HideNormal();
        }

        if (m_transparentRenderer == null || m_transparentMaterial == null) yield break;
        m_transparentRenderer.Material = m_transparentMaterial;
        for (float time = 0; time < duration;)
        {
            time += Time.Delta;
            if (time >= exhaustStop) ReleaseExhaust();
            m_transparentRenderer.Opacity = Math.Clamp(1 - time / duration, 0, 1);
            yield return null;
        }
    }

    /// <summary>Detaches the smoke, which fades by itself.</summary>
    internal void ReleaseExhaust()
    {
        if (m_exhaust == null) return;
        m_exhaust.SetParent(null);
        var smoke = m_exhaust.GetBelow<ParticleSystem>(includeInactive: true);
        if (smoke != null) smoke.Stop();
        m_exhaust.Destroy(1);
        m_exhaust = null;
    }
}
