namespace Core.LiveOps.DailyReward.UI;

/// <inheritdoc/>
public sealed class DailyRewardEventMenuButtonSpawner : FeatureButtonSpawner<DailyRewardEventService>;
