namespace Core.LiveOps.WatchAndWinOffer;

/// <inheritdoc/>
public sealed class WatchAndWinOfferMenuButtonSpawner : FeatureButtonSpawner<WatchAndWinOfferService>;
