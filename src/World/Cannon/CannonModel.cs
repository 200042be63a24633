using System.Collections;
using System.Numerics;
using Engine.Animation;
using Engine.Loop;

namespace Core.Gameplay;

/// <summary>The cannon that is seen. Boosters change its size, or put another one in its place.</summary>
public sealed class CannonModel
{
    readonly BallController m_controller;
    readonly Vector3 m_baseScale = Vector3.One;
    readonly float m_scaleSeconds;
    TweenHandle m_scaleTween;
    Routine? m_pendingScale;
    Routine? m_pendingVariant;

    public CannonModel(BallController controller, float scaleSeconds)
    {
        (m_controller, m_scaleSeconds) = (controller, scaleSeconds);
        if (controller.Cannon == null) return;
        m_baseScale = controller.Cannon.LocalScale;
        Variants = controller.Cannon.GetAbove<CannonVariants>(includeInactive: true);
    }

    public CannonVariants? Variants { get; }

    public Animator? ActiveCannonAnimator => Variants != null ? Variants.ActiveAnimator : m_controller.CannonAnimator;

    /// <summary>A swap between two cannon models is running.</summary>
    public bool CannonSwapActive => Variants != null && Variants.IsTransitioning;

    /// <summary>A swap is scheduled but hasn't started.</summary>
    public bool CannonSwapPending => m_pendingVariant != null;

    /// <summary>The model shows its own ammunition.</summary>
    internal bool HidesBall => CannonSwapActive || Variants != null && Variants.HidesLoadedBall;

    public void SetCannonScale(float multiplier)
    {
        var (cannon, rest) = Variants != null
            ? (Variants.ScaleTargetTransform, Variants.ScaleTargetBaseScale)
            : (m_controller.Cannon, m_baseScale);
        if (cannon == null) return;
        CancelPendingCannonScale();
        m_scaleTween.Kill();
        m_scaleTween = cannon.JTScale(rest * multiplier, m_scaleSeconds, JTEase.OutBack, JTInterpolation.Lerp);
    }

    public void SetCannonScaleDelayed(float multiplier, float delay)
    {
        CancelPendingCannonScale();
        m_pendingScale = m_controller.StartRoutine(After(delay, () => SetCannonScale(multiplier)));
    }

    public void CancelPendingCannonScale() => Cancel(ref m_pendingScale);

    public void SetCannonVariant(CannonVariant variant)
    {
        CancelPendingCannonVariant();
        if (Variants != null) Variants.Show(variant);
    }

    public void SetCannonVariantDelayed(CannonVariant variant, float delay)
    {
        CancelPendingCannonVariant();
        if (Variants != null) m_pendingVariant = m_controller.StartRoutine(After(delay, () => SetCannonVariant(variant)));
    }

    public void CancelPendingCannonVariant() => Cancel(ref m_pendingVariant);

    /// <summary>The muzzle is in its new place when the call returns.</summary>
    internal void TurnAtOnce(Quaternion rotation)
    {
        if (m_controller.Cannon == null) return;
        m_controller.Cannon.Rotation = rotation;
        foreach (var launcher in m_controller.Cannon.GetAllBelow<RocketLauncherAim>()) launcher.Pose();
    }

    internal void EndScaling() => m_scaleTween.Kill();

    static IEnumerator After(float delay, Action step)
    {
        yield return Wait.Seconds(delay);
        step();
    }

    static void Cancel(ref Routine? routine)
    {
        routine?.Stop();
        routine = null;
    }
}
