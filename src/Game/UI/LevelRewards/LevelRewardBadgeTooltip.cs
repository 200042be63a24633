using System.Numerics;
using Engine.Input;
using Engine.Loop;
using Engine.UI;
using Engine.UI.Widgets;

namespace Core.UI;

/// <summary>A panel that unfolds from an info button, and folds again after a while or at a tap elsewhere.</summary>
public sealed class LevelRewardBadgeTooltip : Component
{
    /// <summary>The panel is opaque after this share of its opening.</summary>
    const float FadeInShare = 0.6f;

    static readonly Vector3 s_foldedScale = Vector3.UnitZ;

    [Authored] Button? m_infoButton;
    [Authored] Rect? m_panel;
    [Authored] CanvasGroup? m_canvasGroup;
    [Authored] float m_openDuration = 0.25f;
    [Authored] EaseSelector m_openEase = JTEase.OutBack;
    [Authored] float m_closeDuration = 0.12f;
    [Authored] EaseSelector m_closeEase = JTEase.InQuad;

    /// <summary>0 for never.</summary>
    [Authored] float m_autoCloseSeconds;

    TweenHandle m_scaleTween, m_alphaTween;
    double m_openedAt;

    /// <summary>Also while it opens, and no longer while it closes.</summary>
    public bool IsOpen { get; private set; }

    public override void OnCreate()
    {
        if (m_infoButton != null) m_infoButton.Clicked.Add(Toggle);
        ResetPanel();
    }

    public override void OnUpdate()
    {
        if (!IsOpen) return;
        if ((m_autoCloseSeconds > 0 && Time.UnscaledNow - m_openedAt >= m_autoCloseSeconds) || IsPressedOutside()) Hide();
    }

    public override void OnDisable()
    {
        IsOpen = false;
        ResetPanel();
    }

    [Callable]
    public void Show()
    {
        if (m_panel == null || IsOpen) return;
        ResetPanel();
        (IsOpen, m_openedAt) = (true, Time.UnscaledNow);
        m_panel.Owner.SetActive(true);
        if (m_openDuration <= 0) return;
        m_panel.Owner.LocalScale = s_foldedScale;
        m_scaleTween = m_panel.Owner.JTScale(Vector3.One, m_openDuration, m_openEase);
        if (m_canvasGroup == null) return;
        m_canvasGroup.Alpha = 0;
        m_alphaTween = m_canvasGroup.JTAlpha(1, FadeInShare * m_openDuration, JTEase.OutQuad);
    }

    [Callable]
    public void Hide()
    {
        if (m_panel == null || !IsOpen) return;
        IsOpen = false;
        KillTweens();
        if (m_closeDuration <= 0)
        {
            ResetPanel();
            return;
        }

        if (m_canvasGroup != null) m_alphaTween = m_canvasGroup.JTAlpha(0, m_closeDuration, m_closeEase);
        m_scaleTween = m_panel.Owner.JTScale(s_foldedScale, m_closeDuration, m_closeEase)
            .OnCompleted(this, static tooltip => tooltip.ResetPanel());
    }

    [Callable]
    public void Toggle()
    {
        if (IsOpen) Hide();
        else Show();
    }

    /// <summary>A press on the info button is left to its click.</summary>
    bool IsPressedOutside()
    {
        if (PlayerInput.Touches is not [{ Phase: TouchPhase.Began } touch, ..]) return false;
        if (m_panel != null && m_panel.TryFromScreen(touch.Position, out var point) && m_panel.Area.Contains(point)) return false;
        var button = m_infoButton != null ? m_infoButton.Graphic : null;
        return button == null || !button.Owner.IsActive || !button.IsHit(touch.Position);
    }

    void KillTweens()
    {
        m_scaleTween.Kill();
        m_alphaTween.Kill();
    }

    void ResetPanel()
    {
        KillTweens();
        if (m_canvasGroup != null) m_canvasGroup.Alpha = 1;
        if (m_panel == null) return;
        m_panel.Owner.SetActive(false);
        m_panel.Owner.LocalScale = Vector3.One;
    }
}
