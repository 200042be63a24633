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

/// <summary>Works out the percent on the badge of Buy All.</summary>
public static class DorvoChoiceOfferPriceFormatter
{
    /// <summary>A price as a player perceives it: 1.99 is 2, and 0.42 is 0.5.</summary>
    public static decimal RoundUpToPricePoint(decimal amount) => amount switch
    {
        <= 0 => amount,
        < 1 => Math.Ceiling(amount * 10) / 10,
        _ => Math.Ceiling(amount),
    };

    public static int DiscountPercent(decimal separateTotal, decimal buyAllPrice) => buyAllPrice > 0 && buyAllPrice < separateTotal
        ? (int)Math.Round((1 - buyAllPrice / separateTotal) * 100, MidpointRounding.AwayFromZero) : 0;

    /// <summary>Computed from the perceived prices, but never more than the player really saves.</summary>
    public static int PerceivedDiscountPercent(ChoiceOfferPrices prices) => Math.Min(
        DiscountPercent(prices.Packages.Sum(RoundUpToPricePoint), RoundUpToPricePoint(prices.BuyAll)),
        DiscountPercent(prices.SeparateTotal, prices.BuyAll));
}
