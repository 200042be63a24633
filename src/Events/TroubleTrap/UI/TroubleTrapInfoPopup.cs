using Core.Texts;
using Engine.UI;

namespace Core.LiveOps.TroubleTrap;

/// <summary>The rules, with the present pot.</summary>
public sealed class TroubleTrapInfoPopup : LiveOpsPopup<TroubleTrapEventController>
{
    [Authored] Text m_levelsText = null!, m_potText = null!;

    protected override void Refresh()
    {
        m_levelsText.Value = Loc.Get("trouble_trap.rule_hop", ("n", Feature.RequiredWins));
        m_potText.Value = Loc.Get("trouble_trap.rule_pot", ("n", NumberFormat.Grouped(Feature.GrandPrizeAmount)));
    }
}
