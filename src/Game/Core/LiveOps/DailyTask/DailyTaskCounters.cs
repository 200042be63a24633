namespace Core.LiveOps.DailyTask;

/// <summary>The names of what daily tasks count.</summary>
public static class DailyTaskCounters
{
    public static string? ObstacleDemolishedOf(string? obstacleType) =>
        string.IsNullOrEmpty(obstacleType) ? null : "obstacle_demolished_" + obstacleType.ToLowerInvariant();
}
