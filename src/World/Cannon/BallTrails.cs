using Engine.Drawing;
using Engine.Loop;

namespace Core.Gameplay;

/// <summary>A ball's usual trail, and the one that shows for some seconds that a bouncer threw it.</summary>
sealed class BallTrails(SceneObject ball)
{
    readonly TrailRenderer? m_normal = ball.GetBelow<TrailRenderer>(includeInactive: true);

    /// <summary>Created at the first bounce.</summary>
    SceneObject? m_bouncerTrail;

    ParticleSystem? m_bouncerParticles;
    TrailRenderer? m_bouncerRenderer;
    double m_bouncerUntil;

    public void PlayBouncerTrail(SceneObject? template, float duration)
    {
        if (!(duration > 0) || template == null) return;
        if (m_bouncerTrail == null)
        {
            m_bouncerTrail = template.Clone(ball.Position, ball.Rotation, ball);
            m_bouncerParticles = m_bouncerTrail.GetBelow<ParticleSystem>(includeInactive: true);
            m_bouncerRenderer = m_bouncerTrail.GetBelow<TrailRenderer>(includeInactive: true);
        }

        m_bouncerUntil = Time.Now + duration;
        if (m_bouncerParticles != null) m_bouncerParticles.Play();
        Switch(m_bouncerRenderer, true);
        HideNormal();
    }

    public void Step()
    {
        if (m_bouncerUntil > 0 && Time.Now >= m_bouncerUntil) EndBouncerTrail();
    }

    public void HideNormal() => Switch(m_normal, false);

    public void HideAll()
    {
        EndBouncerTrail();
        HideNormal();
    }

    void EndBouncerTrail()
    {
        m_bouncerUntil = 0;
        if (m_bouncerParticles != null) m_bouncerParticles.Stop();
        Switch(m_bouncerRenderer, false);
        Switch(m_normal, true);
    }

    static void Switch(TrailRenderer? trail, bool on)
    {
        if (trail != null) trail.Enabled = on;
    }
}
