using System.Numerics;
using Core.Analytics;
using Engine.Input;
using Engine.UI.Events;
using Engine.UI.Widgets;
using Foundation.Feedbacks;

namespace Core.LiveOps.Journey;

/// <summary>
/// The journey's place in the menu: it settles the ladder whenever the menu appears, carries the flow that opens the screen by
/// itself, and opens it on a tap. It must be on before the journey is unlocked, or the first rungs count as backlog.
/// </summary>
public sealed class JourneyScreenTrigger : JourneyEntry, IPointerClick
{
    const float TapSlopDp = 20, BaseDpi = 160;

    [Authored] Button? m_button;
    [Authored] bool m_requireUnlocked = true;
    [Authored] ButtonFeedback? m_feedback;
    [Authored] MenuFlow m_autoClaimFlow = null!;

    public JourneyAutoClaimSequence AutoClaimSequence => field ??= new(this);

    public bool CanOpen => !m_requireUnlocked || JourneyService.IsAvailable;

    static float TapSlop => Screen.Dpi > 0 ? TapSlopDp * Screen.Dpi / BaseDpi : TapSlopDp;

    public override void OnCreate() => m_autoClaimFlow.Graft(AutoClaimSequence);

    public override void OnEnable()
    {
        Settle(JourneyService.Instance);
        base.OnEnable();
    }

    public override void Refresh()
    {
        if (m_button == null) return;
        m_button.Interactable = CanOpen;
        if (m_button.Graphic != null) m_button.Graphic.CatchesTouches = CanOpen;
    }

    public void OnPointerClick(PointerEvent e)
    {
        if (m_button != null && !m_button.Interactable) return;
        if (Vector2.Distance(e.PressPosition, e.Position) > TapSlop || !CanOpen) return;
        if (m_feedback != null) m_feedback.GiveFeedback();
        Open(OpenCause.Manual);
    }

    public void Open(OpenCause cause)
    {
        if (UIController.Instance != null) UIController.Instance.JourneyUI.Show(true, cause);
    }

    static void Settle(JourneyService journey)
    {
        journey.RefreshLadder();
        journey.EnsureStartSent();
        journey.SettleBacklog();
        journey.SettleSilentClaims();
        journey.PrefetchNextMeta();
    }
}
