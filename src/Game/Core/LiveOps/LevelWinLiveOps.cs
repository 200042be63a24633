using Core.Gameplay;

namespace Core.LiveOps;

/// <summary>Tells every event of a won level. There are no events yet.</summary>
public static class LevelWinLiveOps
{
    public static void ApplyWin(int completedLevel, LevelDifficulty difficulty, bool isFirstTry, IntVariable? consecutiveWins) { }
}
