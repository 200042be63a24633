using Core.Texts;
using Engine.UI;

namespace Core.LiveOps.TowerTrap;

/// <summary>The tower's card in the warning: the wins that would be lost, and who is still in.</summary>
public sealed class TowerTrapLoseInfo : EventWarningInfo
{
    [Authored] Text m_stepProgressText = null!, m_remainingPlayersText = null!;

    public override void OnEnable()
    {
        var tower = TowerTrapEventController.Instance;
        m_stepProgressText.Value = $"{tower.Progress}/{tower.RequiredWins}";
        m_remainingPlayersText.Value = Loc.Get("tower_trap.players_left", ("n", tower.GetPlayersLeft(tower.Progress)));
    }
}
