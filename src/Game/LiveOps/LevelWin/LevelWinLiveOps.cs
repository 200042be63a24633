using Core.Gameplay;
using DorvoBrumo.Backend;

namespace Core.LiveOps;

/// <summary>Wins a level: in play, or for testers many at once.</summary>
public static class LevelWinLiveOps
{
    /// <summary>Records the win, then reports it to the server.</summary>
    public static void ApplyWin(LevelWin win)
    {
        win.Record();
        BackendService.Instance.Progress.OnLevelWon(win.Level);
    }

    /// <summary>Wins many levels from the menu, with all that this brings to events, counters and coins.</summary>
    /// <returns>False, and nothing has changed, while a level is loaded or if there is nothing to win.</returns>
    public static bool DebugApplyBatchWins(int count, bool firstTry, out int fromLevel, out int toLevel, out string? summary)
    {
        (fromLevel, toLevel, summary) = (0, 0, null);
        if (count < 1 || LevelController.Instance != null) return false;

        var batch = new BatchWins(firstTry);
        fromLevel = PlayerLevel.Value;
        for (int i = 0; i < count; i++) batch.WinNext();
        RemoteLevels.ApplyPending();
        (toLevel, summary) = (PlayerLevel.Value, batch.Describe());
        BackendService.Instance.Progress.OnLevelWon(toLevel - 1);
        return true;
    }
}
