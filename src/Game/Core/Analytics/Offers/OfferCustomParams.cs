namespace Core.Analytics.Offers;

/// <inheritdoc/>
public sealed class OfferCustomParams : EventParameterBag<OfferCustomParams>;
