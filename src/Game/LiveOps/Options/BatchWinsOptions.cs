using Core.Gameplay;
using Core.LiveOps;

namespace Core.Options;

/// <summary>Wins many levels without playing them.</summary>
sealed class BatchWinsOptions : DebugOptions
{
    const int MaxLevelsToWin = 500;

    int m_levelsToWin;
    bool m_isWaitingToWin;

    /// <summary>The levels are won as soon as the panel is closed and no level is loaded.</summary>
    [Option(LevelCategory, Min = 0, Max = MaxLevelsToWin)]
    public int WinLevelsCount
    {
        get => m_levelsToWin;
        set
        {
            m_levelsToWin = Math.Clamp(value, 0, MaxLevelsToWin);
            if (!m_isWaitingToWin) WinLevelsAsync().Forget();
        }
    }

    async Promise WinLevelsAsync()
    {
        m_isWaitingToWin = true;
        while (DebugConsole.IsVisible) await Promise.Yield();
        if (m_levelsToWin > 0 && LevelController.Instance != null)
            Report($"WinLevelsCount: {m_levelsToWin} level(s) pending — applied on the return to the menu.");
        while (DebugConsole.IsVisible || LevelController.Instance != null) await Promise.Yield();

        int count = m_levelsToWin;
        (m_levelsToWin, m_isWaitingToWin) = (0, false);
        if (count == 0) return;
        if (!LevelWinLiveOps.DebugApplyBatchWins(count, firstTry: true, out int from, out int to, out string? summary))
        {
            Log.Warning("[DebugOptions] WinLevelsCount: could not apply (Int_CurrentLevel variable not found?).");
            return;
        }

        Report($"WinLevelsCount: won {count} levels ({from} -> {to}): {summary}");
    }
}
