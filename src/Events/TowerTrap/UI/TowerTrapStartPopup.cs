using Core.Analytics;
using Core.LiveOps.Traps;
using Core.Texts;
using Engine.UI;
using Engine.UI.Widgets;

namespace Core.LiveOps.TowerTrap;

/// <summary>The day's stages and Play; after a fall, the wait for the next try.</summary>
public sealed class TowerTrapStartPopup : LiveOpsPopup<TowerTrapEventController>
{
    [Authored] SceneObject m_regularLayout = null!, m_cooldownLayout = null!;
    [Authored] CountdownView m_cooldownCountdown = null!;
    [Authored] Text m_infoText = null!;
    [Authored] Button m_playButton = null!;
    [Authored] List<TowerTrapStageCard> m_stageCards = [];
    [Authored] Tooltip m_stageTooltip = null!;

    protected override bool IsInvitation => true;

    static bool IsCoolingDown => Feature.RetryCooldownRemainingMs > 0;

    public override void OnUpdate()
    {
        base.OnUpdate();
        if (!IsClosing && (m_cooldownLayout.ActiveSelf != IsCoolingDown || m_playButton.Interactable != Feature.CanJoin)) Refresh();
    }

    [Callable]
    public void OnPlayClicked()
    {
        if (!Feature.CanJoin) return;
        Feature.NotifyStartPopupJoinClicked();
        Close();
        Feature.Join(TowerTrapEventController.JoinSource.StartPopup);
        if (!Hub.TowerTrapStartAnimationUI.Show()) Hub.ShowTowerTrapUI(TowerTrapScreen.OpenMode.Manual, OpenCause.Auto);
    }

    [Callable]
    public void OnExitClicked()
    {
        Feature.NotifyStartPopupCloseClicked();
        Feature.SuppressStartPopup();
        Close();
    }

    protected override void Refresh()
    {
        // Of a day with more stages than cards, the player's and those around it.
        int first = Math.Clamp(Feature.StageIndex - 1, 0, Math.Max(0, Feature.Config.StageCount - m_stageCards.Count));
        foreach (var (index, card) in m_stageCards.Index())
        {
            int stage = first + index;
            card.Owner.SetActive(stage < Feature.Config.StageCount);
            card.Apply(stage - Feature.StageIndex, Feature.Config.GetGrandPrizePot(stage), m_stageTooltip);
        }

        m_regularLayout.SetActive(!IsCoolingDown);
        m_cooldownLayout.SetActive(IsCoolingDown);
        m_cooldownCountdown.ShowRemaining(Feature.RetryCooldownRemainingMs);
        m_infoText.Value = Loc.Get(
            LastResult > 0 ? "tower_trap.again" : TrapTexts.InfoKey, ("n", Feature.RequiredWins), ("m", LastResult ?? 0));
        m_playButton.Interactable = Feature.CanJoin;
        if (Feature.CanJoin) Feature.AcknowledgeStart();
        Feature.WarmUpScript();
    }
}
