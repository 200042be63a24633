using Core.LiveOps.ChoiceOffers;

namespace Core.LiveOps.DorvoChoiceOffer;

/// <inheritdoc/>
public sealed class DorvoChoiceOfferState : ChoiceOfferState;
