using System.Numerics;
using Engine.UI;

namespace Core.LiveOps.Journey;

/// <summary>
/// The player's level at the tip of the bar. It pops in and out, but jumps when the tip is scrolled in or out of view.
/// </summary>
public sealed class JourneyLevelIndicator : Component
{
    [Authored] Text m_text = null!;
    [Authored] float m_showDuration = 0.2f;
    [Authored] JTEase m_showEase = JTEase.OutBack;
    [Authored] float m_hideDuration = 0.15f;
    [Authored] JTEase m_hideEase = JTEase.InQuad;

    bool m_isShown, m_wasInView;
    int m_shownLevel = -1;
    TweenHandle m_tween;

    public void Reset()
    {
        m_wasInView = false;
        SetInstant(false);
    }

    /// <param name="tipHeight">In the world; null while the tip is out of view.</param>
    public void Follow(float? tipHeight, bool mayShow, float level)
    {
        bool isInView = tipHeight != null, isVisible = isInView && mayShow, hasScrolled = isInView != m_wasInView;
        m_wasInView = isInView;
        if (isVisible) Place(tipHeight!.Value, (int)MathF.Round(level, MidpointRounding.ToEven));
        if (isVisible == m_isShown) return;
        if (hasScrolled) SetInstant(isVisible);
        else if (isVisible) PlayShow();
        else PlayHide();
    }

    void Place(float height, int level)
    {
        if (Owner.Position.Y != height) Owner.Position = Owner.Position with { Y = height };
        if (level != m_shownLevel) (m_shownLevel, m_text.Value) = (level, $"{level}");
    }

    void SetInstant(bool isVisible)
    {
        m_tween.Kill();
        m_isShown = isVisible;
        Owner.LocalScale = isVisible ? Vector3.One : Vector3.Zero;
        Owner.SetActive(isVisible);
    }

    void PlayShow()
    {
        SetInstant(true);
        Owner.LocalScale = Vector3.Zero;
        m_tween = Owner.JTScale(Vector3.One, m_showDuration, m_showEase);
    }

    void PlayHide()
    {
        m_tween.Kill();
        m_isShown = false;
        m_tween = Owner.JTScale(Vector3.Zero, m_hideDuration, m_hideEase).OnCompleted(Owner,
            static owner => owner.SetActive(false));
    }
}
