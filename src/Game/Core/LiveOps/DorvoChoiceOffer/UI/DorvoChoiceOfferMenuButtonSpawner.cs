namespace Core.LiveOps.DorvoChoiceOffer;

/// <inheritdoc/>
public sealed class DorvoChoiceOfferMenuButtonSpawner : FeatureButtonSpawner<DorvoChoiceOfferService>;
