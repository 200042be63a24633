using Core.Shop.Data;

namespace Core.LiveOps.ChoiceOffers;

/// <summary>One column of a choice offer in a tuning asset. The product's row in the catalogue must have no rewards.</summary>
public sealed class ChoiceOfferPackageEntry
{
    [Authored] public string ProductId { get; set; } = "";

    [Authored] public List<ShopReward> Rewards { get; set; } = [];

    public ChoiceOfferPackageDto ToDto() => new(ProductId.Trim(), LiveOpsRewardDtos.From(Rewards));
}
