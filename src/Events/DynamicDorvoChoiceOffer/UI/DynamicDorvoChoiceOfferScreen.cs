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

/// <summary>Works out the badge of Buy All, and the price that is struck through.</summary>
public static class DynamicDorvoChoiceOfferPriceFormatter
{
    /// <summary>The price grown by the percent: a whole one stays whole, any other ends in .99. 0 without a discount.</summary>
    public static decimal UndiscountedPrice(decimal buyAllPrice, int morePercent)
    {
        if (morePercent < 1 || buyAllPrice <= 0) return 0;
        decimal cent = decimal.IsInteger(buyAllPrice) ? 0 : 0.01m;
        return Math.Ceiling((buyAllPrice + cent) * (1 + morePercent / 100m)) - cent;
    }

    /// <summary>What the settings claim, but never more than the packages cost one by one, where that is known.</summary>
    public static (int Percent, decimal OldPrice) Claim(ChoiceOfferPrices prices, int morePercent)
    {
        var (total, oldPrice) = (prices.SeparateTotal, UndiscountedPrice(prices.BuyAll, morePercent));
        if (total <= 0 || prices.BuyAll <= 0) return (morePercent, oldPrice);
        int percent = (int)Math.Min(morePercent, Math.Round((total / prices.BuyAll - 1) * 100, MidpointRounding.AwayFromZero));
        return percent > 0 ? (percent, Math.Min(oldPrice, total)) : (0, 0);
    }
}
