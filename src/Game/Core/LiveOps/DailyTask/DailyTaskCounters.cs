namespace Core.LiveOps.DailyTask;

/// <summary>The names of what daily tasks count.</summary>
public static class DailyTaskCounters
{
    public static string? ObstacleDemolishedOf(string? obstacleType) => KeyOf("obstacle_demolished_", obstacleType);

    public static string? WinCountOf(string? difficulty) => KeyOf("win_count_", difficulty);

    public static string? WinFirstTryOf(string? difficulty) => KeyOf("win_first_try_", difficulty);

    static string? KeyOf(string prefix, string? name) => string.IsNullOrEmpty(name) ? null : prefix + name.ToLowerInvariant();
}
