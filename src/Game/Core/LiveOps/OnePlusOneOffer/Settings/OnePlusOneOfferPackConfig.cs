namespace Core.LiveOps.OnePlusOneOffer;

/// <summary>The packs of the sale days, in their order.</summary>
public sealed class OnePlusOneOfferPackConfig : DataAsset
{
    [Authored] public List<OnePlusOneOfferVariant> Variants { get; set; } = [];

    /// <summary>No longer sold, but a late delivery still pays their free pack.</summary>
    [Authored] public List<OnePlusOneOfferVariant> LegacyVariants { get; set; } = [];

    public OnePlusOneOfferVariant? GetVariant(int index) => Variants.ElementAtOrDefault(index);

    public OnePlusOneOfferVariant? FindReceiptVariant(string? productId) =>
        Variants.Concat(LegacyVariants).FirstOrDefault(variant => variant.ProductId == productId);
}
