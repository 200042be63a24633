using Core.Shop.Data;

namespace Core.LiveOps.OnePlusOneOffer;

/// <summary>The packs of the sale days, in their order.</summary>
public sealed class OnePlusOneOfferPackConfig : DataAsset
{
    [Authored] public List<OnePlusOneOfferVariant> Variants { get; set; } = [];

    /// <summary>No longer sold, but a late delivery still pays their free pack.</summary>
    [Authored] public List<OnePlusOneOfferVariant> LegacyVariants { get; set; } = [];

    /// <summary>What retired products gave, for a saved show of theirs that lacks its paid pack.</summary>
    [Authored] public List<LegacyPackage> LegacyPaidPackages { get; set; } = [];

    public OnePlusOneOfferVariant? GetVariant(int index) => Variants.ElementAtOrDefault(index);

    public OnePlusOneOfferVariant? FindReceiptVariant(string? productId) =>
        Variants.Concat(LegacyVariants).FirstOrDefault(variant => variant.ProductId == productId);

    public List<ShopReward>? LegacyPaidPackage(string productId) =>
        LegacyPaidPackages.Find(package => package.ProductId == productId) is { } found
            ? LiveOpsRewardDtos.Copy(found.Rewards)
            : null;

    /// <summary>The paid pack of a retired product.</summary>
    public sealed class LegacyPackage
    {
        [Authored] public string ProductId { get; set; } = "";

        [Authored] public List<ShopReward> Rewards { get; set; } = [];
    }
}

/// <summary>What one sale day sells. The paid pack is the product's row in the catalogue.</summary>
public sealed class OnePlusOneOfferVariant
{
    /// <summary>For authors only.</summary>
    [Authored] public string Name { get; set; } = "";

    [Authored] public string ProductId { get; set; } = "";

    [Authored] public List<ShopReward> FreeRewards { get; set; } = [];

    public bool IsValid => ProductId.Length > 0 && FreeRewards.Count > 0;
}
