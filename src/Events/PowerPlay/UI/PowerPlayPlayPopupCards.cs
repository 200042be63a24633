using Core.Economy;
using Core.UI;

namespace Core.LiveOps.PowerPlay;

/// <summary>The race's page: a card to join with, or the field of the running session. It hides when there is neither.</summary>
public sealed class PowerPlayPlayPopupCards : Component
{
    [Authored] PlayPopupCardSwap m_cards = null!;

    static PowerPlayEventController Race => PowerPlayEventController.Instance;

    public override void OnUpdate() => Refresh();

    public void Refresh()
    {
        m_cards.Show(Race.IsSessionLive);
        Owner.SetActive(PowerPlayPlayPopupPage.ShouldShow);
    }

    [Callable]
    public void OnStartClicked()
    {
        if (!Race.CanStartSession) return;
        Race.StartSession(PowerPlayEventController.JoinSurfacePlayPopup);
        TimedRewards.ActivateAllBanked();
        m_cards.Swap();
    }
}
