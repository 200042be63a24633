using System.Numerics;
using Engine.Animation;

namespace Core.LiveOps;

/// <summary>Short pulses of a menu button. Each starts from the size at rest, so that many in a row don't add up.</summary>
public sealed class IconAnimator : Component
{
    /// <summary>Disabled while a pulse runs.</summary>
    [Authored] Animator? m_animator;

    [Authored] SceneObject? m_parent;
    [Authored] bool m_resetLocalPositionOnTweenKill = true;

    (Vector3 Root, Vector3 Icon)? m_baseScales;
    TweenHandle m_rootTween, m_iconTween, m_parentTween;
    int m_activeCount;
    bool m_canAnimate = true;

    [Authored] public SceneObject Root { get; private set; } = null!;

    [Authored] public SceneObject Icon { get; private set; } = null!;

    public void SetCanAnimate(bool canAnimate) => m_canAnimate = canAnimate;

    public void SetAnimatorEnabled(bool isEnabled)
    {
        if (m_animator != null) m_animator.Enabled = isEnabled;
    }

    public Promise PlayScaleAnimationYoyoAsync(float targetScale, float duration, JTEase ease, float delay = 0) =>
        AnimateRootAsync(delay, () => Root.JTScale(new Vector3(targetScale), duration, ease).SetLoops(TweenLoopType.Yoyo, 1));

    /// <summary>The pulse for a landing icon; one that is still running restarts from the rest size.</summary>
    public Promise ResetAndScaleAnimationYoyoAsync(float targetScale, float duration, JTEase ease, float delay = 0) =>
        PlayScaleAnimationYoyoAsync(targetScale, duration, ease, delay);

    public Promise PlayStretchAndSquashAnimationAsync(float strength, float frequency, float duration, float delay = 0) =>
        AnimateRootAsync(delay, () => Root.JTSquashAndStretch(strength, frequency, duration));

    /// <param name="loopCount">The legs after the first: 1 is once out and back.</param>
    public async Promise PlayIconScaleAnimationYoyoAsync(int loopCount, float targetScale, float duration, JTEase ease,
        float delay = 0)
    {
        if (!m_canAnimate) return;
        var rest = BaseScales().Icon;
        SetAnimatorEnabled(false);
        m_iconTween.Kill();
        (Icon.LocalScale, Icon.LocalRotation) = (rest, Quaternion.Identity);
        if (m_resetLocalPositionOnTweenKill) Icon.LocalPosition = Vector3.Zero;

        await (m_iconTween = Icon.JTScaleBy(new Vector3(targetScale), duration, ease).SetLoops(TweenLoopType.Yoyo, loopCount)
            .SetDelay(delay));
        if (Icon != null) Icon.LocalScale = rest;
        SetAnimatorEnabled(true);
    }

    /// <summary>Completes when the pulse has begun.</summary>
    public async Promise PlayParentScaleAnimation(float targetScale, float duration, JTEase ease, float delay = 0)
    {
        if (m_parent != null) await Promise.Wait(delay);
        if (m_parent == null) return;
        m_parentTween.Kill();
        m_parent.LocalScale = Vector3.One;
        m_parentTween = m_parent.JTScaleBy(new Vector3(targetScale), duration, ease).SetLoops(TweenLoopType.Yoyo, 1);
    }

    /// <summary>A button that is just popping in has no size yet.</summary>
    static Vector3 RestOf(SceneObject part) => part.LocalScale.LengthSquared() < 1e-10f ? Vector3.One : part.LocalScale;

    (Vector3 Root, Vector3 Icon) BaseScales() => m_baseScales ??= (RestOf(Root), RestOf(Icon));

    async Promise AnimateRootAsync(float delay, Func<TweenHandle> start)
    {
        if (!m_canAnimate) return;
        var rest = BaseScales().Root;
        SetAnimatorEnabled(false);
        m_activeCount++;
        await Promise.Wait(delay);
        if (Root == null) return;

        m_rootTween.Kill();
        Root.LocalScale = rest;
        await (m_rootTween = start());
        SetAnimatorEnabled(--m_activeCount == 0);
    }
}
