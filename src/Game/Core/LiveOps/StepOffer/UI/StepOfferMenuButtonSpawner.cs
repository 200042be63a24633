namespace Core.LiveOps.StepOffer;

/// <inheritdoc/>
public sealed class StepOfferMenuButtonSpawner : FeatureButtonSpawner<StepOfferService>;
