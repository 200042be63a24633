using Core.Economy;
using Core.Gameplay;
using Core.Shop.Data;

namespace Core.LiveOps.DailyTask;

/// <summary>What the player has done in this week.</summary>
public sealed partial class DailyTaskService : ILevelListener
{
    readonly Dictionary<string, int> m_inLevelBuffer = [];

    /// <summary>After the events, whose completed tasks would otherwise be announced first.</summary>
    int ILevelListener.ListeningOrder => 100;

    public int GetCounter(string? key) => string.IsNullOrEmpty(key) ? 0 : State.Counters.GetValueOrDefault(key);

    public void AddCounter(string? key, int amount, AnnouncementSource announcement)
    {
        if (string.IsNullOrEmpty(key) || amount < 1 || !IsAcceptingProgress) return;
        Count([new(key, amount)]);
        if (announcement == AnnouncementSource.ProgressInstant) AnnounceNewCompletions(announcement);
    }

    /// <summary>Counts once the level is won.</summary>
    public void AddInLevelCounter(string? key, int amount)
    {
        if (string.IsNullOrEmpty(key) || amount < 1 || !IsAcceptingProgress) return;
        m_inLevelBuffer[key] = Sum(m_inLevelBuffer.GetValueOrDefault(key), amount);
    }

    public void CommitInLevelCounters()
    {
        KeyValuePair<string, int>[] gathered = [.. m_inLevelBuffer];
        DiscardInLevelCounters();
        if (gathered.Length > 0 && IsAcceptingProgress) Count(gathered);
    }

    public void DiscardInLevelCounters() => m_inLevelBuffer.Clear();

    void ILevelListener.OnLevelStarted(int level) => DiscardInLevelCounters();

    void ILevelListener.OnLevelLost(FailCause cause) => DiscardInLevelCounters();

    void ILevelListener.OnLevelLeft() => DiscardInLevelCounters();

    void ILevelListener.OnMoveUsed() => AddInLevelCounter("move_used", 1);

    void ILevelListener.OnObstaclesCleared(ObstacleType type, int count)
    {
        AddInLevelCounter("obstacle_demolished", count);
        if (type != ObstacleType.None) AddInLevelCounter(DailyTaskCounters.ObstacleDemolishedOf($"{type}"), count);
    }

    void ILevelListener.OnLevelWon(LevelWin win)
    {
        OnLevelWon(win.Level);
        CommitInLevelCounters();
        Count("win_count", 1);
        Count("dart_token_collected", win.Rewards.Sum(static each => each.Type == GameResourceType.DartToken ? (int)each.Amount : 0));
        string difficulty = $"{win.Difficulty}";
        if (win.Difficulty != LevelDifficulty.Normal) Count(DailyTaskCounters.WinCountOf(difficulty), 1);
        if (!win.IsFirstTry) return;
        Count("win_first_try", 1);
        Count(DailyTaskCounters.WinFirstTryOf(difficulty), 1);

        void Count(string? key, int amount) => AddCounter(key, amount, AnnouncementSource.None);
    }

    /// <summary>Never lowers a counter.</summary>
    public void DebugSetCounter(string key, int value) =>
        AddCounter(key, value - GetCounter(key), AnnouncementSource.ProgressInstant);

    static int Sum(int count, int amount) => int.CreateSaturating((long)count + amount);

    void Count(KeyValuePair<string, int>[] amounts)
    {
        foreach (var (key, amount) in amounts)
        {
            int before = GetCounter(key);
            RecordProgressBeforeBump(key, before, Sum(before, amount));
            State.Counters[key] = Sum(before, amount);
        }

        Save();
        foreach (var (key, amount) in amounts) ReportProgress(key, amount);
        RaiseChanged();
    }
}
