/*
 * Once the badge has arrived, PlayImpact hides its parts, starts the effects and squashes the
 * target, while RetireTrailAsync lets the trail die out alongside. ResetImpact undoes this for
 * ResetVisuals, which has raised the run number by then, so that a trail still being waited for is
 * left to the next run.
 */
using System.Numerics;
using Engine.Drawing;
using Engine.Loop;
using Foundation.Feedbacks;

namespace Core.UI;

/// <summary>The badge's trail, and what happens where it lands.</summary>
public sealed partial class RewardMultiplierAnimator
{
    [Authored] SceneObject? m_trailEffectX2;
    [Authored] SceneObject? m_trailEffectX3;
    [Authored] SceneObject? m_impactEffectX2;
    [Authored] SceneObject? m_impactEffectX3;
    [Authored] SceneObject? m_impactTarget;
    [Authored] ParticleSystem? m_impactParticle;
    [Authored] Feedback? m_impactFeedback;
    [Authored] bool m_keepBadgeAfterImpact;

    /// <summary>The longest wait for the trail's last particles.</summary>
    [Authored] float m_trailTailTimeout = 2;

    [Authored] float m_impactSquashStrength = 3;
    [Authored] float m_impactSquashFrequency = 0.02f;
    [Authored] float m_impactSquashDuration = 0.2f;

    /// <summary>
    /// Taken once, before the first squash, so that a deformed scale is never kept as the normal
    /// one.
    /// </summary>
    Vector3? m_impactTargetBaseScale;
    TweenHandle m_squashTween;

    /// <summary>
    /// A multiplier of 3 or more takes the second object if there is one; 2, or a missing second
    /// object, gives the first, which may be null.
    /// </summary>
    static SceneObject? Variant(int multiplier, SceneObject? forTwo, SceneObject? forThree) =>
        multiplier >= 3 && forThree != null ? forThree : forTwo;

    void PlayImpact(int run, SceneObject? trail, SceneObject? effect)
    {
        RetireTrailAsync(trail, run).Forget();
        effect.SetActiveIfPresent(true);
        if (!m_keepBadgeAfterImpact)
        {
            ShowBadgeParts(false);
            // The root otherwise stays on until RetireTrailAsync has finished with the trail.
            // Without a separate text part the badge would remain visible that long, so the root
            // goes at once.
            if (m_badgeTextTransform == null) m_badgeRoot.SetActiveIfPresent(false);
        }

        m_impactFeedback?.Play();
        if (m_impactParticle != null) m_impactParticle.Play();
        if (m_impactTarget == null || m_impactSquashDuration <= 0) return;
        m_impactTargetBaseScale ??= m_impactTarget.LocalScale;
        m_squashTween = m_impactTarget.JTSquashAndStretch(m_impactSquashStrength, m_impactSquashFrequency, m_impactSquashDuration);
    }

    /// <summary>Waits for the trail's particles to die before deactivating it and the badge.</summary>
    async Promise RetireTrailAsync(SceneObject? trail, int run)
    {
        if (trail != null)
        {
            var systems = trail.GetAllBelow<ParticleSystem>(includeInactive: true);
            foreach (var system in systems) system.Stop();
            // Ends the wait even if some particles live longer; a timeout of 0 skips it.
            double deadline = Time.UnscaledNow + m_trailTailTimeout;
            while (Time.UnscaledNow < deadline && systems.Exists(static system => system.ParticleCount > 0))
            {
                await Promise.Yield();
                // The reset has already switched the trail off, and a newer run may be using it
                // again.
                if (!IsCurrent(run)) return;
            }

            trail.SetActive(false);
        }

        if (!m_keepBadgeAfterImpact) m_badgeRoot.SetActiveIfPresent(false);
    }

    void ResetImpact()
    {
        // Killed before the scale is restored, as a live tween could overwrite it.
        m_squashTween.Kill();
        if (m_impactTarget != null && m_impactTargetBaseScale is { } scale) m_impactTarget.LocalScale = scale;
        if (m_impactParticle != null) m_impactParticle.Stop(clear: true);
        foreach (var effect in (ReadOnlySpan<SceneObject?>)[m_trailEffectX2, m_trailEffectX3, m_impactEffectX2, m_impactEffectX3])
            effect.SetActiveIfPresent(false);
    }
}
