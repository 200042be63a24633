using System.Collections;
using System.Numerics;
using Engine.Animation;
using Engine.Loop;

namespace Core.Gameplay;

/// <summary>Changes of the cannon for boosters: its size, and which one it is.</summary>
public sealed partial class BallController
{
    [Authored] float m_cannonScaleTweenDuration = 0.2f;

    Vector3 m_cannonBaseScale = Vector3.One;
    TweenHandle m_cannonScaleTween;
    bool m_cannonScaleTweening;
    CannonVariants? m_variants;
    Routine? m_pendingCannonScale;
    Routine? m_pendingCannonVariant;

    public CannonVariants? Variants => m_variants;

    public Animator? ActiveCannonAnimator => m_variants != null ? m_variants.ActiveAnimator : CannonAnimator;

    /// <summary>A swap between two cannon models is running.</summary>
    public bool CannonSwapActive => m_variants != null && m_variants.IsTransitioning;

    /// <summary>A swap is scheduled but hasn't started.</summary>
    public bool CannonSwapPending => m_pendingCannonVariant != null;

    public void SetCannonScale(float multiplier)
    {
        var (cannon, rest) = m_variants != null
            ? (m_variants.ScaleTargetTransform, m_variants.ScaleTargetBaseScale)
            : (Cannon, m_cannonBaseScale);
        if (cannon == null) return;
        CancelPendingCannonScale();
        if (m_cannonScaleTweening) m_cannonScaleTween.Dispose();
        m_cannonScaleTween = cannon.JTScale(rest * multiplier, m_cannonScaleTweenDuration, JTEase.OutBack, JTInterpolation.Lerp);
        m_cannonScaleTweening = true;
    }

    public void SetCannonScaleDelayed(float multiplier, float delay)
    {
        CancelPendingCannonScale();
        m_pendingCannonScale = StartRoutine(Steps());

        IEnumerator Steps()
        {
            yield return Wait.Seconds(delay);
            m_pendingCannonScale = null;
            SetCannonScale(multiplier);
        }
    }

    public void CancelPendingCannonScale() => Cancel(ref m_pendingCannonScale);

    public void SetCannonVariant(CannonVariant variant)
    {
        CancelPendingCannonVariant();
        if (m_variants != null) m_variants.Show(variant);
    }

    public void SetCannonVariantDelayed(CannonVariant variant, float delay)
    {
        CancelPendingCannonVariant();
        if (m_variants != null) m_pendingCannonVariant = StartRoutine(Steps());

        IEnumerator Steps()
        {
            yield return Wait.Seconds(delay);
            m_pendingCannonVariant = null;
            SetCannonVariant(variant);
        }
    }

    public void CancelPendingCannonVariant() => Cancel(ref m_pendingCannonVariant);

    /// <summary>Routines stop with the component and get no chance to clean up.</summary>
    public override void OnDisable()
    {
        CancelPendingCannonScale();
        CancelPendingCannonVariant();
    }

    public override void OnDestroy() => m_cannonScaleTween.Kill();

    static void Cancel(ref Routine? routine)
    {
        routine?.Stop();
        routine = null;
    }

    void FindVariants()
    {
        if (Cannon == null) return;
        m_cannonBaseScale = Cannon.LocalScale;
        m_variants = Cannon.GetAbove<CannonVariants>(includeInactive: true);
    }
}
