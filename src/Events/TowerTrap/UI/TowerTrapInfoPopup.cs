using Core.Texts;
using Engine.UI;

namespace Core.LiveOps.TowerTrap;

/// <summary>The rules, with the stage's wins and pot.</summary>
public sealed class TowerTrapInfoPopup : LiveOpsPopup<TowerTrapEventController>
{
    [Authored] Text m_levelsText = null!, m_potText = null!, m_dayText = null!;

    protected override void OnOpen()
    {
        base.OnOpen();
        Feature.NotifyInfoOpened();
        m_levelsText.Value = Loc.Get("tower_trap.rule_climb", ("n", Feature.RequiredWins));
        m_potText.Value = Loc.Get("tower_trap.rule_pot", ("n", NumberFormat.Grouped(Feature.GrandPrizePot)));
        m_dayText.Value = Loc.Get("tower_trap.rule_day", ("n", Feature.Config.StageCount));
    }

    protected override void OnClosed()
    {
        base.OnClosed();
        Feature.NotifyInfoClosed();
    }
}
