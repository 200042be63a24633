namespace Core.LiveOps.OnePlusOneOffer;

/// <inheritdoc/>
public sealed class OnePlusOneOfferMenuButtonSpawner : FeatureButtonSpawner<OnePlusOneOfferService>;
