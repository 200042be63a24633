namespace Core.LiveOps.DailyTask;

/// <summary>The remote document of the daily tasks.</summary>
public static class DailyTaskBundle
{
    public static LiveOpsDocument<DailyTaskBundleDto> Document { get; } = new("daily_task_config", DailyTaskService.LogTag);

    public static DailyTaskBundleDto? Doc => Document.Doc;

    public static void ClearCache() => Document.ClearCache();
}
