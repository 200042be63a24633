namespace Core.LiveOps.PowerPlay;

/// <inheritdoc/>
public sealed class PowerPlayMenuButtonSpawner : FeatureButtonSpawner<PowerPlayEventController>;
