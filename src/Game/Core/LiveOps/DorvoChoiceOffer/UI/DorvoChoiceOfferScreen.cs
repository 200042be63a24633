using Core.LiveOps.ChoiceOffers;

namespace Core.LiveOps.DorvoChoiceOffer;

/// <summary>The three stalls. Buy All is compared with what they cost one by one.</summary>
public sealed class DorvoChoiceOfferScreen : ChoiceOfferScreen<DorvoChoiceOfferService, DorvoChoiceOfferState>
{
    protected override string DiscountKey => "progress_offer.discount";

    protected override (int Percent, decimal OldPrice) DiscountOf(ChoiceOfferPrices prices) =>
        DorvoChoiceOfferPriceFormatter.PerceivedDiscountPercent(prices) is > 0 and var percent
            ? (percent, prices.SeparateTotal) : (0, 0);

    protected override void EnqueueReveal() => MenuFlows.Enqueue<DorvoChoiceOfferEndRewardSequence>(isForced: true);
}
