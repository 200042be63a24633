using Core.Shop.Data;

namespace Core.LiveOps.OnePlusOneOffer;

/// <summary>What one sale day sells. The paid pack is the product's row in the catalogue.</summary>
public sealed class OnePlusOneOfferVariant
{
    /// <summary>For authors only.</summary>
    [Authored] public string Name { get; set; } = "";

    [Authored] public string ProductId { get; set; } = "";

    [Authored] public List<ShopReward> FreeRewards { get; set; } = [];

    public bool IsValid => ProductId.Length > 0 && FreeRewards.Count > 0;
}
