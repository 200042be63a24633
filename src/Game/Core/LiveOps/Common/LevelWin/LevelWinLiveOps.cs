using Core.Gameplay;
using DorvoBrumo.Backend;

namespace Core.LiveOps;

/// <summary>Wins a level: in play, or for testers many at once.</summary>
public static partial class LevelWinLiveOps
{
    /// <summary>Records the win, then reports it to the server.</summary>
    public static void ApplyWin(LevelWin win, LevelRewardConfig? config)
    {
        win.Record(config);
        BackendService.Instance.OnLevelWon(win.Level);
    }
}
