using Core.Texts;
using Engine.UI;

namespace Core.LiveOps.Traps;

/// <summary>A trap's card in the warning: the wins that would be lost, and who is still in.</summary>
public abstract class TrapLoseInfo<T> : EventWarningInfo where T : Service<T>, ITrapEvent
{
    [Authored] Text m_stepProgressText = null!;

    /// <summary>A second layer of the same lettering.</summary>
    [Authored] Text? m_progressText;

    [Authored] Text? m_remainingPlayersText;

    public override void OnEnable()
    {
        var trap = Service<T>.Instance;
        m_stepProgressText.Value = $"{trap.CurrentProgress}/{trap.RequiredWins}";
        if (m_progressText != null) m_progressText.Value = m_stepProgressText.Value;
        if (m_remainingPlayersText != null)
            m_remainingPlayersText.Value = Loc.Get("traps.players_left", ("n", trap.GetRemainingPlayers(trap.CurrentProgress)));
    }
}
