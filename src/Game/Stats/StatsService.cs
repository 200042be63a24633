using DorvoBrumo.Backend.Save;

namespace Core.Stats;

/// <summary>The player's statistics: attempts at the present level, wins in a row, wins at first try, fails.</summary>
public sealed class StatsService : Service<StatsService>, IPlayerSaveReloadable
{
    const string AttemptLevelKey = "stats_attempt_level";
    const string AttemptCountKey = "stats_attempt_count";

    [Authored] IntVariable m_rawWinStreak = null!;
    [Authored] IntVariable m_longestWinStreak = null!;
    [Authored] IntVariable m_firstTryWinCount = null!;
    [Authored] IntVariable m_currentLevelFailCount = null!;
    [Authored] IntVariable m_failCount = null!;

    /// <summary>Wins in a row.</summary>
    public int RawWinStreak => m_rawWinStreak.Value;

    /// <summary>The number of the running attempt at its level, from 1.</summary>
    public int AttemptNumber { get; private set; }

    public void BeginLevel(int levelNumber)
    {
        bool isAgain = Config.Get(AttemptLevelKey, -1, ConfigFlags.Default) == levelNumber;
        AttemptNumber = isAgain ? Config.Get(AttemptCountKey, 0, ConfigFlags.Default) + 1 : 1;
        Config.Set(AttemptLevelKey, levelNumber, ConfigFlags.Synced);
        Config.Set(AttemptCountKey, AttemptNumber, ConfigFlags.Synced);
    }

    public void OnLevelWon() => CountWin(firstTry: AttemptNumber == 1);

    public void CountWin(bool firstTry)
    {
        m_rawWinStreak.Value++;
        m_longestWinStreak.Value = Math.Max(m_longestWinStreak.Value, m_rawWinStreak.Value);
        if (firstTry) m_firstTryWinCount.Value++;
        m_currentLevelFailCount.Value = 0;
    }

    public void OnLevelFailed()
    {
        m_rawWinStreak.Value = 0;
        m_currentLevelFailCount.Value++;
        m_failCount.Value++;
    }

    /// <summary>Giving up ends the streak without counting as a fail.</summary>
    public void OnLevelQuit() => m_rawWinStreak.Value = 0;

    public void OnPlayerSaveReset() => AttemptNumber = Config.Get(AttemptCountKey, 0, ConfigFlags.Default);
}
