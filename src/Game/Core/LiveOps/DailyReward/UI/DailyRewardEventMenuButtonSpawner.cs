namespace Core.LiveOps.DailyReward;

/// <inheritdoc/>
public sealed class DailyRewardEventMenuButtonSpawner : FeatureButtonSpawner<DailyRewardEventService>;
