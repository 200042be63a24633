using Core.LiveOps.ChoiceOffers;

namespace Core.LiveOps.DorvoChoiceOffer;

/// <inheritdoc/>
public sealed class DorvoChoiceOfferEndRewardSequence : ChoiceOfferEndRewardSequence<DorvoChoiceOfferService, DorvoChoiceOfferState>
{
    protected override ResultsSlot Results => Hub.DorvoChoiceOfferResults;

    protected override FeatureScreen Screen => Hub.DorvoChoiceOfferUI;
}
