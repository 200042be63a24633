/*
 * Counts wins, streaks and fails in authored variables, and keeps the attempt number of the
 * present level in Config. An attempt runs from BeginLevel to OnLevelWon, OnLevelFailed or
 * OnLevelQuit, and m_inLevel lets it be won or failed no more than once. The quit guard covers the
 * attempt that never ends: TryCaptureState reports whether a level is running, and OnAbruptQuit
 * charges the fail.
 */
using Core.AppQuit;
using DorvoBrumo.Backend.Save;

namespace Core.Stats;

/// <summary>The player's statistics: attempts at the present level, wins in a row, wins at first try, fails.</summary>
public sealed class StatsService : Service<StatsService>, IAppQuitGuard, IPlayerSaveReloadable
{
    const string AttemptLevelKey = "stats_attempt_level";
    const string AttemptCountKey = "stats_attempt_count";

    [Authored] IntVariable m_rawWinStreak = null!;
    [Authored] IntVariable m_longestWinStreak = null!;
    [Authored] IntVariable m_firstTryWinCount = null!;
    [Authored] IntVariable m_currentLevelFailCount = null!;
    [Authored] IntVariable m_failCount = null!;

    bool m_inLevel;

    /// <summary>Wins in a row.</summary>
    public int RawWinStreak => m_rawWinStreak.Value;

    /// <summary>The number of the running attempt at its level, from 1.</summary>
    public int AttemptNumber { get; private set; }

    public string GuardKey => "stats";

    public override void OnLateCreate()
    {
        base.OnLateCreate();
        AppQuitGuardService.Instance.Register(this);
    }

    /// <summary>
    /// Beginning the stored level again raises its count: with level 12 and count 2 stored, level
    /// 12 becomes attempt 3, and level 13 starts at 1. Both values are written at the start, so an
    /// attempt that is never finished still counts.
    /// </summary>
    public void BeginLevel(int levelNumber)
    {
        m_inLevel = true;
        bool isAgain = Config.Get(AttemptLevelKey, -1, ConfigFlags.Default) == levelNumber;
        AttemptNumber = isAgain ? Config.Get(AttemptCountKey, 0, ConfigFlags.Default) + 1 : 1;
        Config.Set(AttemptLevelKey, levelNumber, ConfigFlags.Synced);
        Config.Set(AttemptCountKey, AttemptNumber, ConfigFlags.Synced);
    }

    public void OnLevelWon()
    {
        if (!m_inLevel) return;
        m_inLevel = false;
        CountWin(firstTry: AttemptNumber == 1);
    }

    /// <summary>
    /// Doesn't look at m_inLevel, so each call counts a win. The streak rises before the maximum is
    /// taken: a streak of 4 with a record of 4 makes both 5.
    /// </summary>
    public void CountWin(bool firstTry)
    {
        m_rawWinStreak.Value++;
        m_longestWinStreak.Value = Math.Max(m_longestWinStreak.Value, m_rawWinStreak.Value);
        if (firstTry) m_firstTryWinCount.Value++;
        m_currentLevelFailCount.Value = 0;
    }

    public void OnLevelFailed()
    {
        if (!m_inLevel) return;
        m_inLevel = false;
        CountFail();
    }

    /// <summary>Giving up ends the streak without counting as a fail.</summary>
    public void OnLevelQuit()
    {
        m_inLevel = false;
        m_rawWinStreak.Value = 0;
    }

    /// <summary>
    /// The payload carries nothing, because CountFail needs no details; the answer alone tells
    /// whether an attempt is open.
    /// </summary>
    public bool TryCaptureState(out string? payload)
    {
        payload = "";
        return m_inLevel;
    }

    /// <summary>
    /// Calls CountFail directly, since OnLevelFailed would ignore the fail when no level has begun
    /// in this session.
    /// </summary>
    public void OnAbruptQuit(string payload, DateTime quitTimeUtc) => CountFail();

    public void OnPlayerSaveReset()
    {
        // A level that was running no longer counts: its win or fail is ignored until BeginLevel
        // is called again.
        m_inLevel = false;
        AttemptNumber = Config.Get(AttemptCountKey, 0, ConfigFlags.Default);
    }

    /// <summary>
    /// BeginLevel leaves the present level's fails alone; CountWin sets them back to 0.
    /// </summary>
    void CountFail()
    {
        m_rawWinStreak.Value = 0;
        m_currentLevelFailCount.Value++;
        m_failCount.Value++;
    }
}
