/// <summary>The daily tasks.</summary>
public static class DailyTaskFeature
{
    public static bool Enabled => Config.Get("daily_task_enabled", true);
}
