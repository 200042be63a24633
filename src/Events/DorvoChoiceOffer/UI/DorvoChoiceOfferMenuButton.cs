using Core.LiveOps.ChoiceOffers;
using Core.UI;

namespace Core.LiveOps.DorvoChoiceOffer;

/// <inheritdoc/>
public sealed class DorvoChoiceOfferMenuButton : ChoiceOfferMenuButton<DorvoChoiceOfferService, DorvoChoiceOfferState>
{
    protected override ScreenSlot Opens => Hub.DorvoChoiceOfferUI;

    protected override void EnqueueReveal() => MenuFlows.Enqueue<DorvoChoiceOfferEndRewardSequence>();
}
