using System.Numerics;
using Engine.Drawing;
using Engine.Maths;
using Foundation.Feedbacks;

namespace Core.UI;

/// <summary>The effect at the target where a flying reward lands: particles, a scale punch, and a sound.</summary>
public sealed class RewardHitFeedback : Component
{
    [Authored] SceneObject? m_scaleTarget;

    /// <summary>The largest size, as a multiple of the one at rest.</summary>
    [Authored] float m_punchScale = 1.15f;

    [Authored] float m_scaleUpDuration = 0.09f;
    [Authored] float m_scaleDownDuration = 0.16f;
    [Authored] JTEase m_scaleUpEase = JTEase.OutQuad;
    [Authored] JTEase m_scaleDownEase = JTEase.OutBack;
    [Authored] ParticleSystem? m_hitVfx;

    /// <summary>Particles of each hit; 0 for as many as the effect's first burst has.</summary>
    [Authored] int m_hitParticlesOverride;

    /// <summary>For targets whose flights bring no sound of their own.</summary>
    [Authored] Feedback? m_hitFeedback;

    Vector3 m_baseScale;
    TweenHandle m_scaleHandle;
    int m_punchId;

    public override void OnCreate()
    {
        if (m_scaleTarget == null) m_scaleTarget = Owner;
        m_baseScale = m_scaleTarget.LocalScale.LengthSquared() > 1e-10f ? m_scaleTarget.LocalScale : Vector3.One;
    }

    public override void OnDestroy() => m_scaleHandle.Kill();

    public void PlayHit()
    {
        PlayHitVfx();
        PunchAsync().Forget();
        m_hitFeedback?.Play();
    }

    public void PlayHitVfx()
    {
        if (m_hitVfx == null) return;
        int count = m_hitParticlesOverride > 0 ? m_hitParticlesOverride : CountOfBurst(m_hitVfx.Effect);
        if (count > 0) m_hitVfx.Emit(count);
        else m_hitVfx.Play();
    }

    static int CountOfBurst(ParticleEffect? effect) =>
        effect != null && effect.Emission is { Enabled: true, Bursts: [var first, ..] }
            ? (int)MathF.Round(first.Count.Evaluate(0, Rng.Shared.Value))
            : 0;

    /// <summary>Each hit starts from the size at rest, so that many in a row don't add up.</summary>
    async Promise PunchAsync()
    {
        if (m_scaleTarget == null) return;
        int id = ++m_punchId;
        m_scaleHandle.Kill();
        m_scaleTarget.LocalScale = m_baseScale;
        m_scaleHandle = m_scaleTarget.JTScale(m_baseScale * m_punchScale, m_scaleUpDuration, m_scaleUpEase);
        await Promise.Wait(m_scaleUpDuration);
        if (id != m_punchId || m_scaleTarget == null) return;
        m_scaleHandle = m_scaleTarget.JTScale(m_baseScale, m_scaleDownDuration, m_scaleDownEase);
    }
}
