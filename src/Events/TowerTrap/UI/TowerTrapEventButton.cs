using Core.LiveOps.Traps;
using Core.Texts;
using Core.UI;
using Engine.UI;

namespace Core.LiveOps.TowerTrap;

/// <summary>The tower in the menu: its stage, its time, and a ring that fills with the run's wins.</summary>
public sealed class TowerTrapEventButton : TrapMenuButton<TowerTrapEventController>
{
    [Authored] Text m_stageText = null!;

    int m_shownStage;

    protected override ScreenSlot Opens => Feature.IsJoined ? Hub.TowerTrapUI : Hub.TowerTrapStartPopupUI;

    protected override long ShownRemainingMs => Feature.RetryCooldownRemainingMs is > 0 and var retry ? retry : Feature.RemainingMs;

    protected override string? Caption => Feature.HasPendingWin ? Loc.Get("common.claim")
        : Feature.CanJoin || (Feature.IsJoined && Feature.IsNextDayOpen) ? Loc.Get("tower_trap.start") : null;

    protected override void OnRefreshed()
    {
        int stage = Math.Min(Feature.StageIndex + 1, Feature.Config.StageCount);
        if (stage != m_shownStage) m_stageText.Value = $"{m_shownStage = stage}/{Feature.Config.StageCount}";
    }

    protected override void OnTapped()
    {
        if (Feature.Outcome != null) Feature.RequestResolvePresentation();
        else base.OnTapped();
    }
}
