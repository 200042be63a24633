namespace Core.LiveOps.DailyTask;

/// <summary>The daily tasks. No event runs yet, so nothing is counted.</summary>
public sealed class DailyTaskService : Service<DailyTaskService>
{
    public int Lightnings => 0;

    /// <summary>Counts once the level is won.</summary>
    public void AddInLevelCounter(string key, int amount) { }

    public void DiscardInLevelCounters() { }

    public void AddCounter(string key, int amount, AnnouncementSource announcement) { }

    public void AnnounceNewCompletions(AnnouncementSource source) { }

    public void CommitInLevelCounters() { }

    public void OnLevelWon(int completedLevel) { }
}
