using Core.LiveOps.Traps;
using Core.Texts;
using Core.UI;
using Engine.UI;

namespace Core.LiveOps.TowerTrap;

/// <summary>The tower in the play popup: a card to join with, which slides away for the card of the run.</summary>
public sealed class TowerTrapPlayPopupPage : Component
{
    [Authored] AnchoredPositionAnimation m_startCard = null!, m_activeCard = null!;
    [Authored] Text m_infoText = null!, m_levelText = null!, m_playersText = null!;
    [Authored] CountdownView m_countdownView = null!;

    bool m_transitioning;

    public static bool ShouldShow => TowerTrapEventController.HasInstance && (Tower.IsRunAtStake || Tower.CanJoin);

    static TowerTrapEventController Tower => TowerTrapEventController.Instance;

    public override void OnCreate() => m_activeCard.OnInCompleted.Add(EndTransition);

    public override void OnUpdate()
    {
        m_countdownView.ShowRemaining(Tower.RemainingMs);
        if (!ShouldShow) Refresh();
    }

    public override void OnDisable() => EndTransition();

    public void Refresh()
    {
        Owner.SetActive(ShouldShow);
        m_startCard.Owner.SetActive(Tower.CanJoin || m_transitioning);
        m_activeCard.Owner.SetActive(Tower.IsRunAtStake);
        m_infoText.Value = Loc.Get(TrapTexts.InfoKey, ("n", Tower.RequiredWins));
        m_levelText.Value = $"{Tower.Progress}/{Tower.RequiredWins}";
        m_playersText.Value = $"{Tower.GetRemainingPlayers(Tower.Progress)}";
        if (Tower.CanJoin) Tower.WarmUpScript();
    }

    [Callable]
    public void OnStartClicked()
    {
        if (m_transitioning) return;
        m_transitioning = Tower.Join(TowerTrapEventController.JoinSource.PlayPopup);
        Refresh();
        if (!m_transitioning) return;
        if (AutoSlider.FindFor(this) is var slider && slider != null) slider.Lock(this);
        m_activeCard.SetState(isIn: false, notify: false);
        m_activeCard.AnimateIn();
        m_startCard.AnimateOut();
    }

    void EndTransition()
    {
        if (!m_transitioning) return;
        m_transitioning = false;
        foreach (var card in new[] { m_startCard, m_activeCard })
        {
            card.CurrentTween.Kill();
            card.SetState(isIn: true, notify: false);
        }
        m_startCard.Owner.SetActive(false);
        if (AutoSlider.FindFor(this) is var slider && slider != null) slider.Release(this);
    }
}
