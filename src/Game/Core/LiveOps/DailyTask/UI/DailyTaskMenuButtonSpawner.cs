namespace Core.LiveOps.DailyTask;

/// <inheritdoc/>
public sealed class DailyTaskMenuButtonSpawner : FeatureButtonSpawner<DailyTaskService>;
