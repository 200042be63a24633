using Core.Economy;
using Core.UI;
using Foundation.Tweening;

namespace Core.LiveOps.PowerPlay;

/// <summary>The two cards of the race's page. When the player joins, the start card sinks and the field rises in its place.</summary>
public sealed class PowerPlayPlayPopupCards : Component
{
    [Authored] AnchoredPositionAnimation m_startCard = null!, m_activeCard = null!;

    AutoSlider? m_slider;
    bool m_isTransitioning;

    static PowerPlayEventController Race => PowerPlayEventController.Instance;

    public override void OnUpdate()
    {
        if (!m_isTransitioning && m_activeCard.Owner.ActiveSelf && !Race.IsSessionLive) Refresh();
    }

    public override void OnDisable() => EndTransition();

    public void Refresh()
    {
        m_activeCard.Owner.SetActive(Race.IsSessionLive);
        m_startCard.Owner.SetActive(!Race.IsSessionLive);
        Owner.SetActive(PowerPlayPlayPopupPage.ShouldShow);
    }

    [Callable]
    public void OnStartClicked()
    {
        if (m_isTransitioning) return;
        if (!Race.CanStartSession)
        {
            Refresh();
            return;
        }

        Race.StartSession(PowerPlayEventController.JoinSurfacePlayPopup);
        TimedRewards.ActivateAllBanked();
        m_isTransitioning = true;
        m_slider = AutoSlider.FindFor(this);
        if (m_slider != null) m_slider.Lock(this);
        m_activeCard.Owner.SetActive(true);
        m_activeCard.SetState(isIn: false, notify: false);
        m_activeCard.AnimateIn();
        m_startCard.AnimateOut();
    }

    /// <summary>The active card arrives after the start card has left.</summary>
    [Callable]
    public void OnActiveCardIn()
    {
        if (!m_isTransitioning) return;
        EndTransition();
        Refresh();
    }

    void EndTransition()
    {
        if (!m_isTransitioning) return;
        m_isTransitioning = false;
        foreach (var card in new[] { m_startCard, m_activeCard })
        {
            card.CurrentTween.Kill();
            card.SetState(isIn: true, notify: false);
        }

        if (m_slider != null) m_slider.Release(this);
    }
}
