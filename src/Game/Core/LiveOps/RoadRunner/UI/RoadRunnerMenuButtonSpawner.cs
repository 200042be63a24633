namespace Core.LiveOps.RoadRunner;

/// <inheritdoc/>
public sealed class RoadRunnerMenuButtonSpawner : FeatureButtonSpawner<RoadRunnerEventController>;
