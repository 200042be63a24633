using Core.Analytics;
using Core.LiveOps.Traps;

namespace Core.LiveOps.TowerTrap;

/// <summary>The day's stages and Play; after a fall, the wait for the next try.</summary>
public sealed class TowerTrapStartPopup : TrapStartPopup<TowerTrapEventController, TowerTrapState>
{
    [Authored] List<TowerTrapStageCard> m_stageCards = [];
    [Authored] Tooltip m_stageTooltip = null!;

    protected override long CooldownRemainingMs => Feature.RetryCooldownRemainingMs;

    protected override string AgainKey => "tower_trap.again";

    protected override void Join()
    {
        Feature.Join(TowerTrapEventController.JoinSource.StartPopup);
        if (!Hub.TowerTrapStartAnimationUI.Show()) Hub.ShowTowerTrapUI(TowerTrapScreen.OpenMode.Manual, OpenCause.Auto);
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

        base.Refresh();
    }
}
