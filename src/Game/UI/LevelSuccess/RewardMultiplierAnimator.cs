using System.Numerics;
using Core.Texts;
using Engine.Drawing;
using Engine.Loop;
using Engine.UI;
using Foundation.Feedbacks;

namespace Core.UI;

/// <summary>A badge such as "x2" pops up, flies into an amount, and the amount counts up to its multiple.</summary>
public sealed class RewardMultiplierAnimator : Component
{
    [Authored] Text? m_amountText;
    [Authored] SceneObject? m_badgeRoot;
    [Authored] Rect? m_badgeTransform;

    /// <summary>The part of the badge that is scaled; defaults to the whole badge.</summary>
    [Authored] SceneObject? m_badgeTextTransform;

    [Authored] SceneObject? m_badgeParticleTransform;
    [Authored] MultiLayerText? m_badgeLabel;
    [Authored] Feedback? m_appearFeedback;
    [Authored] Vector2 m_appearPosition = new(0, 60);
    [Authored] Vector2 m_impactPosition = new(111, -108);
    [Authored] float m_appearScale = 1;
    [Authored] float m_impactScale = 0.45f;
    [Authored] float m_particleAppearScale = 1;
    [Authored] float m_startDelay = 0.2f;
    [Authored] float m_appearDuration = 0.32f;
    [Authored] EaseSelector m_appearEase = JTEase.OutBack;
    [Authored] float m_particleAppearDuration = 0.32f;
    [Authored] EaseSelector m_particleAppearEase = JTEase.OutBack;
    [Authored] float m_holdDuration = 0.3f;
    [Authored] float m_moveDuration = 0.28f;
    [Authored] EaseSelector m_moveEase = JTEase.InBack;
    [Authored] float m_countDuration = 0.6f;
    [Authored] EaseSelector m_countEase = JTEase.OutCubic;
    [Authored] float m_amountPunchScale = 1.35f;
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

    TweenHandle m_badgeMoveTween, m_badgeScaleTween, m_particleScaleTween, m_amountScaleTween, m_countTween;
    int m_runId;
    Vector3? m_impactTargetBaseScale;
    TweenHandle m_squashTween;

    SceneObject? BadgeScaleTransform =>
        m_badgeTextTransform != null ? m_badgeTextTransform : m_badgeTransform != null ? m_badgeTransform.Owner : null;

    public override void OnDisable() => ResetVisuals();

    public void Play(int baseAmount, int multiplier) => PlayAsync(baseAmount, multiplier).Forget();

    public async Promise PlayAsync(int baseAmount, int multiplier)
    {
        int final = baseAmount * multiplier;
        if (multiplier < 2 || m_badgeRoot == null || m_badgeTransform == null)
        {
            SetAmount(final);
            return;
        }

        ResetVisuals();
        int run = m_runId;
        SetAmount(baseAmount);
        if (m_badgeLabel != null) m_badgeLabel.SetText($"x{multiplier}");
        m_badgeRoot.SetActive(true);
        var trail = Variant(multiplier, m_trailEffectX2, m_trailEffectX3);
        trail.SetActiveIfPresent(true);
        if (!await FlyBadgeAsync(run, m_badgeTransform, BadgeScaleTransform!)) return;

        PlayImpact(run, trail, Variant(multiplier, m_impactEffectX2, m_impactEffectX3));
        await CountUp(baseAmount, final);
        if (IsCurrent(run)) SetAmount(final);
    }

    /// <summary>Puts everything to rest and ends a running animation. The amount keeps its text.</summary>
    public void ResetVisuals()
    {
        m_runId++;
        foreach (var tween in (ReadOnlySpan<TweenHandle>)
            [m_badgeMoveTween, m_badgeScaleTween, m_particleScaleTween, m_amountScaleTween, m_countTween]) tween.Kill();
        m_badgeRoot.SetActiveIfPresent(false);
        if (m_badgeTransform != null) m_badgeTransform.AnchoredPosition = m_appearPosition;
        if (BadgeScaleTransform != null) BadgeScaleTransform.LocalScale = Vector3.Zero;
        if (m_badgeParticleTransform != null) m_badgeParticleTransform.LocalScale = Vector3.Zero;
        if (m_amountText != null) m_amountText.Owner.LocalScale = Vector3.One;
        ResetImpact();
        ShowBadgeParts(true);
    }

    bool IsCurrent(int run) => this != null && IsActiveAndEnabled && run == m_runId;

    /// <returns>False if the run was ended on the way.</returns>
    async Promise<bool> FlyBadgeAsync(int run, Rect moved, SceneObject scaled)
    {
        if (m_startDelay > 0) await Promise.Wait(m_startDelay);
        if (!IsCurrent(run)) return false;

        m_appearFeedback?.Play();
        if (m_badgeParticleTransform != null)
        {
            m_particleScaleTween = m_badgeParticleTransform.JTScale(
                new Vector3(m_particleAppearScale), m_particleAppearDuration, m_particleAppearEase);
        }

        await (m_badgeScaleTween = scaled.JTScale(new Vector3(m_appearScale), m_appearDuration, m_appearEase));
        if (m_holdDuration > 0) await Promise.Wait(m_holdDuration);
        if (!IsCurrent(run)) return false;

        m_badgeScaleTween = scaled.JTScale(new Vector3(m_impactScale), m_moveDuration, m_moveEase);
        await (m_badgeMoveTween = moved.JTAnchoredPos(m_impactPosition, m_moveDuration, m_moveEase));
        return IsCurrent(run);
    }

    TweenHandle CountUp(int from, int to)
    {
        if (m_countDuration <= 0 || m_amountText == null) return default;
        if (m_amountPunchScale > 0)
        {
            m_amountText.Owner.LocalScale = new Vector3(m_amountPunchScale);
            m_amountScaleTween = m_amountText.Owner.JTScale(Vector3.One, m_countDuration, JTEase.OutBack);
        }

        return m_countTween = TweenUtility.AnimateValue(new Vector4(from), new Vector4(to), m_countDuration, m_countEase,
            new ContextParams(this),
            static (in c, in _, _, now) => ((RewardMultiplierAnimator)c.Context1!).SetAmount((int)MathF.Round(now.X)));
    }

    void ShowBadgeParts(bool show)
    {
        m_badgeTextTransform.SetActiveIfPresent(show);
        m_badgeParticleTransform.SetActiveIfPresent(show);
    }

    void SetAmount(int amount)
    {
        if (m_amountText != null) m_amountText.Value = NumberFormat.Grouped(amount);
    }

    static SceneObject? Variant(int multiplier, SceneObject? forTwo, SceneObject? forThree) =>
        multiplier >= 3 && forThree != null ? forThree : forTwo;

    void PlayImpact(int run, SceneObject? trail, SceneObject? effect)
    {
        RetireTrailAsync(trail, run).Forget();
        effect.SetActiveIfPresent(true);
        if (!m_keepBadgeAfterImpact)
        {
            ShowBadgeParts(false);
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
            double deadline = Time.UnscaledNow + m_trailTailTimeout;
            while (Time.UnscaledNow < deadline && systems.Exists(static system => system.ParticleCount > 0))
            {
                await Promise.Yield();
                if (!IsCurrent(run)) return;
            }

            trail.SetActive(false);
        }

        if (!m_keepBadgeAfterImpact) m_badgeRoot.SetActiveIfPresent(false);
    }

    void ResetImpact()
    {
        m_squashTween.Kill();
        if (m_impactTarget != null && m_impactTargetBaseScale is { } scale) m_impactTarget.LocalScale = scale;
        if (m_impactParticle != null) m_impactParticle.Stop(clear: true);
        foreach (var effect in (ReadOnlySpan<SceneObject?>)[m_trailEffectX2, m_trailEffectX3, m_impactEffectX2, m_impactEffectX3])
            effect.SetActiveIfPresent(false);
    }
}
