using System.Numerics;

namespace Core.Boosters;

/// <summary>The button of a booster that waits in the cannon: its icon grows while it is armed.</summary>
public abstract class GrowingBoosterButton : BoosterButton
{
    /// <summary>What grows; defaults to the icon.</summary>
    [Authored] SceneObject? m_scaleTarget;

    [Authored] float m_armedScale = 1.25f;
    [Authored] float m_tweenDuration = 0.18f;

    Vector3? m_baseScale;
    TweenHandle? m_tween;

    protected override float ScreenLingerSeconds => 0;

    protected override void OnArmedChanged(bool armed)
    {
        if (m_scaleTarget == null && Icon != null) m_scaleTarget = Icon.Owner;
        if (m_scaleTarget == null) return;
        m_baseScale ??= m_scaleTarget.LocalScale;
        m_tween?.Dispose();
        var scale = m_baseScale.Value * (armed ? m_armedScale : 1);
        m_tween = m_scaleTarget.JTScale(scale, m_tweenDuration, JTEase.OutBack, JTInterpolation.Lerp);
    }
}
