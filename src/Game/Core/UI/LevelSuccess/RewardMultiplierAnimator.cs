/*
 * PlayAsync puts everything to rest, shows the plain amount, flies the badge in, plays the impact
 * and counts the text up to the product. An animated start and OnDisable both go through
 * ResetVisuals, which raises m_runId and kills the tweens. After its waits a run compares its own
 * number with m_runId through IsCurrent and gives up if it has changed, so that an old run doesn't
 * disturb the objects and tweens it shares with a newer one.
 */
using System.Numerics;
using Core.Texts;
using Engine.UI;
using Foundation.Feedbacks;

namespace Core.UI;

/// <summary>A badge such as "x2" pops up, flies into an amount, and the amount counts up to its multiple.</summary>
public sealed partial class RewardMultiplierAnimator : Component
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

    TweenHandle m_badgeMoveTween, m_badgeScaleTween, m_particleScaleTween, m_amountScaleTween, m_countTween;
    int m_runId;

    /// <summary>
    /// Not null in PlayAsync once m_badgeTransform has been checked, as that is the last fallback.
    /// </summary>
    SceneObject? BadgeScaleTransform =>
        m_badgeTextTransform != null ? m_badgeTextTransform : m_badgeTransform != null ? m_badgeTransform.Owner : null;

    public override void OnDisable() => ResetVisuals();

    public void Play(int baseAmount, int multiplier) => PlayAsync(baseAmount, multiplier).Forget();

    public async Promise PlayAsync(int baseAmount, int multiplier)
    {
        int final = baseAmount * multiplier;
        // With nothing to multiply or no badge to fly, the text jumps to the product: 50 with a
        // multiplier of 3 but no badge shows 150 at once.
        if (multiplier < 2 || m_badgeRoot == null || m_badgeTransform == null)
        {
            SetAmount(final);
            return;
        }

        ResetVisuals();
        // Has to be read after the reset, which raises the number; read before, the run would
        // count as ended from the start.
        int run = m_runId;
        SetAmount(baseAmount);
        if (m_badgeLabel != null) m_badgeLabel.SetText($"x{multiplier}");
        m_badgeRoot.SetActive(true);
        var trail = Variant(multiplier, m_trailEffectX2, m_trailEffectX3);
        trail.SetActiveIfPresent(true);
        if (!await FlyBadgeAsync(run, m_badgeTransform, BadgeScaleTransform!)) return;

        PlayImpact(run, trail, Variant(multiplier, m_impactEffectX2, m_impactEffectX3));
        await CountUp(baseAmount, final);
        // CountUp may have had nothing to animate, and it counts in floats, which hold whole
        // numbers exactly only up to 16,777,216. The integer is therefore written at the end.
        if (IsCurrent(run)) SetAmount(final);
    }

    /// <summary>Puts everything to rest and ends a running animation. The amount keeps its text.</summary>
    public void ResetVisuals()
    {
        // Raised before the tweens are killed, so that a run resumed by a kill already finds
        // itself outdated.
        m_runId++;
        foreach (var tween in (ReadOnlySpan<TweenHandle>)
            [m_badgeMoveTween, m_badgeScaleTween, m_particleScaleTween, m_amountScaleTween, m_countTween]) tween.Kill();
        m_badgeRoot.SetActiveIfPresent(false);
        if (m_badgeTransform != null) m_badgeTransform.AnchoredPosition = m_appearPosition;
        if (BadgeScaleTransform != null) BadgeScaleTransform.LocalScale = Vector3.Zero;
        if (m_badgeParticleTransform != null) m_badgeParticleTransform.LocalScale = Vector3.Zero;
        if (m_amountText != null) m_amountText.Owner.LocalScale = Vector3.One;
        ResetImpact();
        // PlayImpact may have switched the parts off, and the next run needs them on; their zero
        // scale keeps them unseen until then.
        ShowBadgeParts(true);
    }

    /// <summary>
    /// Asked after waits, during which the component may have been destroyed, disabled or started
    /// again.
    /// </summary>
    bool IsCurrent(int run) => this != null && IsActiveAndEnabled && run == m_runId;

    /// <returns>False if the run was ended on the way.</returns>
    async Promise<bool> FlyBadgeAsync(int run, Rect moved, SceneObject scaled)
    {
        if (m_startDelay > 0) await Promise.Wait(m_startDelay);
        if (!IsCurrent(run)) return false;

        m_appearFeedback?.Play();
        if (m_badgeParticleTransform != null)
        {
            // Not awaited: the particles grow beside the badge, and a longer duration of theirs
            // doesn't hold up the flight.
            m_particleScaleTween = m_badgeParticleTransform.JTScale(
                new Vector3(m_particleAppearScale), m_particleAppearDuration, m_particleAppearEase);
        }

        await (m_badgeScaleTween = scaled.JTScale(new Vector3(m_appearScale), m_appearDuration, m_appearEase));
        if (m_holdDuration > 0) await Promise.Wait(m_holdDuration);
        // One check is enough for the pop and the hold, since nothing is changed between them.
        if (!IsCurrent(run)) return false;

        // Shrinks with the same duration and ease as the move, so that the badge has its final
        // size when it lands; only the move is awaited.
        m_badgeScaleTween = scaled.JTScale(new Vector3(m_impactScale), m_moveDuration, m_moveEase);
        await (m_badgeMoveTween = moved.JTAnchoredPos(m_impactPosition, m_moveDuration, m_moveEase));
        return IsCurrent(run);
    }

    /// <summary>
    /// Returns an empty handle when there is no text or no duration, leaving the final amount to
    /// PlayAsync.
    /// </summary>
    TweenHandle CountUp(int from, int to)
    {
        if (m_countDuration <= 0 || m_amountText == null) return default;
        if (m_amountPunchScale > 0)
        {
            // The text jumps to the larger scale and settles back to 1 during the count; a punch
            // scale of 0 or less leaves it alone.
            m_amountText.Owner.LocalScale = new Vector3(m_amountPunchScale);
            m_amountScaleTween = m_amountText.Owner.JTScale(Vector3.One, m_countDuration, JTEase.OutBack);
        }

        // The number travels in the X of a vector and is rounded for display: 149.6 on the way
        // from 100 to 300 shows as 150. The static callback captures nothing and gets this object
        // through the context.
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
}
