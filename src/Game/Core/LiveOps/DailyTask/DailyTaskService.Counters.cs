namespace Core.LiveOps.DailyTask;

/// <summary>What the player has done in this week.</summary>
public sealed partial class DailyTaskService
{
    readonly Dictionary<string, int> m_inLevelBuffer = [];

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
