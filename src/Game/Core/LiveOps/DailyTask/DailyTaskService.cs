namespace Core.LiveOps.DailyTask;

/// <summary>The daily tasks. No event runs yet, so nothing is counted.</summary>
public sealed class DailyTaskService : Service<DailyTaskService>
{
    public int Lightnings => 0;

    public void AddCounter(string key, int amount, AnnouncementSource announcement) { }
}
