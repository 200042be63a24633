namespace Core.LiveOps.ProgressOffer;

/// <inheritdoc/>
public sealed class ProgressOfferMenuButtonSpawner : FeatureButtonSpawner<ProgressOfferService>;
