namespace Core.LiveOps.DartNight;

/// <inheritdoc/>
public sealed class DartNightMenuButtonSpawner : FeatureButtonSpawner<DartNightService>;
