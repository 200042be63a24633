/*
 * Listens to level events and feeds the daily task service. Moves and obstacles go through the
 * service's in-level counters, while boosters and win results go to its ordinary counters
 * directly. The dictionary here holds amounts gathered by key until they are taken, and a level
 * start or loss empties it.
 */
using Core.Economy;
using Core.Gameplay;
using Core.Shop.Data;

namespace Core.LiveOps.DailyTask;

/// <summary>Turns what happens in levels into counts. What is done during a level counts once that is won.</summary>
sealed class DailyTaskLevelCounts(DailyTaskService week) : ILevelListener
{
    readonly Dictionary<string, int> m_gathered = [];

    public void Add(string key, int amount) =>
        m_gathered[key] = DailyTaskCounters.Sum(m_gathered.GetValueOrDefault(key), amount);

    public void Discard() => m_gathered.Clear();

    public KeyValuePair<string, int>[] Take()
    {
        // The copy must come before the clear, or the caller would get an empty array.
        KeyValuePair<string, int>[] gathered = [.. m_gathered];
        Discard();
        return gathered;
    }

    void ILevelListener.OnLevelStarted(int level) => Discard();

    void ILevelListener.OnLevelLost(FailCause cause) => Discard();

    void ILevelListener.OnMoveUsed() => week.AddInLevelCounter("move_used", 1);

    void ILevelListener.OnBoosterUsed(bool isUnlimited) => week.AddCounter("booster_used", 1, AnnouncementSource.ProgressInstant);

    void ILevelListener.OnObstaclesCleared(ObstacleType type, int count)
    {
        week.AddInLevelCounter("obstacle_demolished", count);
        // A typed obstacle counts under two keys: clearing 3 adds 3 to the general counter and 3
        // to its type's own. Untyped ones reach only the general counter.
        if (type != ObstacleType.None) week.AddInLevelCounter(DailyTaskCounters.ObstacleDemolishedOf($"{type}"), count);
    }

    void ILevelListener.OnLevelWon(LevelWin win)
    {
        week.OnLevelWon(win.Level);
        week.CommitInLevelCounters();
        Count("win_count", 1);
        Count("dart_token_collected",
            win.Rewards.Sum(static each => each.Type == GameResourceType.DartToken ? (int)each.Amount : 0));
        string difficulty = $"{win.Difficulty}";
        if (win.Difficulty != LevelDifficulty.Normal) Count(DailyTaskCounters.WinCountOf(difficulty), 1);
        // A first-try win at Normal adds to win_count, win_first_try and the first-try counter of
        // Normal, but not to a win counter of that difficulty.
        if (!win.IsFirstTry) return;
        Count("win_first_try", 1);
        Count(DailyTaskCounters.WinFirstTryOf(difficulty), 1);

        void Count(string? key, int amount) => week.AddCounter(key, amount, AnnouncementSource.None);
    }
}
