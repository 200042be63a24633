using System.Collections;
using Engine.Drawing;
using Engine.Loop;

namespace Core.Gameplay;

/// <summary>The trails of a ball, and its end.</summary>
public sealed partial class Ball
{
    /// <summary>A ball this slow is about to end.</summary>
    const float SlowSpeed = 2;

    const float SlowSeconds = 2;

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

    /// <summary>Created at the first bounce.</summary>
    SceneObject? m_bouncerTrailGo;

    ParticleSystem? m_bouncerTrailPs;
    TrailRenderer? m_bouncerTrailTr;
    double m_bouncerTrailUntil;
    TrailRenderer? m_normalTrail;
    bool m_inWater;
    bool m_sunkOffscreen;

    public Material? TransparentMaterial => m_transparentMaterial;

    public MeshRenderer? TransparentRenderer => m_transparentRenderer;

    public MeshRenderer? BodyRenderer => m_transparentRenderer;

    public WaterSplash? WaterSplash => m_waterSplash;

    /// <summary>Shows for some seconds that a bouncer threw the ball.</summary>
    public void PlayBouncerTrail(SceneObject? template, float duration)
    {
        if (!(duration > 0) || template == null) return;
        if (m_bouncerTrailGo == null)
        {
            m_bouncerTrailGo = template.Clone(Owner.Position, Owner.Rotation, Owner);
            m_bouncerTrailPs = m_bouncerTrailGo.GetBelow<ParticleSystem>(includeInactive: true);
            m_bouncerTrailTr = m_bouncerTrailGo.GetBelow<TrailRenderer>(includeInactive: true);
        }

        m_bouncerTrailUntil = Time.Now + duration;
        if (m_bouncerTrailPs != null) m_bouncerTrailPs.Play();
        Switch(m_bouncerTrailTr, true);
        Switch(m_normalTrail, false);
    }

    /// <summary>The water takes over until it has swallowed the ball.</summary>
    public void EnterWater()
    {
        EndBouncerTrail();
        Switch(m_normalTrail, false);
        m_inWater = true;
        if (m_piercing != null && m_launched && !m_exploded) HandRocketToWater(m_piercing);
    }

    public void NotifySunkOffscreen() => m_sunkOffscreen = true;

    void EndBouncerTrail()
    {
        m_bouncerTrailUntil = 0;
        if (m_bouncerTrailPs != null) m_bouncerTrailPs.Stop();
        Switch(m_bouncerTrailTr, false);
        Switch(m_normalTrail, true);
    }

    static void Switch(TrailRenderer? trail, bool on)
    {
        if (trail != null) trail.Enabled = on;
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
            (duration, exhaustStop) = (m_piercing.FadeOutDuration, m_piercing.ExhaustStopDelay);
            Switch(m_normalTrail, false);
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
}
