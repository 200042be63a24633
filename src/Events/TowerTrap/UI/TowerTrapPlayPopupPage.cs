using Core.LiveOps.Traps;
using Core.Texts;
using Core.UI;
using Engine.UI;

namespace Core.LiveOps.TowerTrap;

/// <summary>The tower in the play popup: a card to join with, which slides away for the card of the run.</summary>
public sealed class TowerTrapPlayPopupPage : Component
{
    [Authored] PlayPopupCardSwap m_cards = null!;
    [Authored] Text m_infoText = null!, m_levelText = null!, m_playersText = null!;
    [Authored] CountdownView m_countdownView = null!;

    public static bool ShouldShow => Tower.IsRunAtStake || Tower.CanJoin;

    static TowerTrapEventController Tower => TowerTrapEventController.Instance;

    public override void OnUpdate()
    {
        m_countdownView.ShowRemaining(Tower.RemainingMs);
        if (!ShouldShow) Refresh();
    }

    public void Refresh()
    {
        Owner.SetActive(ShouldShow);
        m_cards.Show(Tower.IsRunAtStake);
        m_infoText.Value = Loc.Get(TrapTexts.InfoKey, ("n", Tower.RequiredWins));
        m_levelText.Value = $"{Tower.Progress}/{Tower.RequiredWins}";
        m_playersText.Value = $"{Tower.GetRemainingPlayers(Tower.Progress)}";
        if (Tower.CanJoin) Tower.WarmUpScript();
    }

    [Callable]
    public void OnStartClicked()
    {
        if (Tower.Join(TowerTrapEventController.JoinSource.PlayPopup)) m_cards.Swap();
        Refresh();
    }
}
