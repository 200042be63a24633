using Core.LiveOps.ChoiceOffers;

namespace Core.LiveOps.DorvoChoiceOffer;

/// <inheritdoc/>
public sealed class DorvoChoiceOfferMenuButton : ChoiceOfferMenuButton<DorvoChoiceOfferService, DorvoChoiceOfferState>
{
    protected override FeatureScreen Screen => Hub.DorvoChoiceOfferUI;

    protected override void EnqueueReveal() => MenuFlows.Enqueue<DorvoChoiceOfferEndRewardSequence>();
}
