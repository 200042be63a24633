namespace Core.UI;

/// <summary>
/// The two cards of an event's page in the <see cref="PlayPopup"/>. When the player joins, the start card sinks and that of the
/// running round rises in its place, while the carousel stands still.
/// </summary>
public sealed class PlayPopupCardSwap : Component
{
    [Authored] AnchoredPositionAnimation m_startCard = null!, m_activeCard = null!;

    AutoSlider? m_slider;
    int m_movingCards;

    public bool IsTransitioning => m_movingCards > 0;

    public override void OnCreate()
    {
        m_startCard.OnOutCompleted.Add(OnCardArrived);
        m_activeCard.OnInCompleted.Add(OnCardArrived);
    }

    public override void OnDisable()
    {
        if (IsTransitioning) EndTransition();
    }

    /// <summary>Shows one of the cards at once; not during a swap.</summary>
    public void Show(bool isRunning)
    {
        if (IsTransitioning) return;
        m_activeCard.Owner.SetActive(isRunning);
        m_startCard.Owner.SetActive(!isRunning);
    }

    public void Swap()
    {
        if (IsTransitioning) return;
        m_movingCards = 2;
        m_slider = AutoSlider.FindFor(this);
        if (m_slider != null) m_slider.Lock(this);
        m_activeCard.Owner.SetActive(true);
        m_activeCard.SetState(isIn: false, notify: false);
        m_activeCard.AnimateIn();
        m_startCard.AnimateOut();
    }

    void OnCardArrived()
    {
        if (IsTransitioning && --m_movingCards == 0) EndTransition();
    }

    void EndTransition()
    {
        m_movingCards = 0;
        foreach (var card in new[] { m_startCard, m_activeCard })
        {
            card.CurrentTween.Kill();
            card.SetState(isIn: true, notify: false);
        }

        Show(isRunning: true);
        if (m_slider != null) m_slider.Release(this);
    }
}
