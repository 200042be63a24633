namespace Core.LiveOps.PushTheTempo;

/// <inheritdoc/>
public sealed class PushTheTempoMenuButtonSpawner : FeatureButtonSpawner<PushTheTempoService>;
