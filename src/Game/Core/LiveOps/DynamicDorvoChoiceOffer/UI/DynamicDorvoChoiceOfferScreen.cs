using Core.LiveOps.ChoiceOffers;

namespace Core.LiveOps.DynamicDorvoChoiceOffer;

/// <summary>The screen of a skin. Its settings say how much more Buy All is worth than it costs.</summary>
public sealed class DynamicDorvoChoiceOfferScreen : ChoiceOfferScreen<DynamicDorvoChoiceOfferService, DynamicDorvoChoiceOfferState>
{
    protected override string DiscountKey => "dynamic_dorvo_choice.discount";

    protected override (int Percent, decimal OldPrice) DiscountOf(ChoiceOfferPrices prices) =>
        DynamicDorvoChoiceOfferPriceFormatter.Claim(prices, DynamicDorvoChoiceOfferConfig.BuyAllDiscountPercent(Feature.VariantId));

    protected override void EnqueueReveal() => MenuFlows.Enqueue<DynamicDorvoChoiceOfferEndRewardSequence>(isForced: true);
}
