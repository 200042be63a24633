using System.Text.Json.Serialization;
using Core.Shop.Data;

namespace Core.LiveOps.ChoiceOffers;

/// <summary>One column of a choice offer, as documents and the saved state hold it.</summary>
public sealed class ChoiceOfferPackageDto
{
    public ChoiceOfferPackageDto() { }

    public ChoiceOfferPackageDto(string productId, IEnumerable<LiveOpsRewardDto?> rewards) =>
        (ProductId, Rewards) = (productId, [.. rewards]);

    [JsonPropertyName("p")] public string ProductId { get; set; } = "";

    [JsonPropertyName("r")] public List<LiveOpsRewardDto?> Rewards { get; set; } = [];

    [JsonIgnore] public int ValidRewardCount => Rewards.Count(LiveOpsRewardDtos.IsPayable);

    [JsonIgnore] public bool IsValid => !string.IsNullOrWhiteSpace(ProductId) && Rewards.Exists(LiveOpsRewardDtos.IsPayable);

    /// <summary>Without the lines that pay nothing, or what is no prize.</summary>
    public List<ShopReward> ToShopRewards() => LiveOpsRewardDtos.ToShopRewards(Rewards.Where(LiveOpsRewardDtos.IsPayable));

    public ChoiceOfferPackageDto Clone() => new(ProductId, LiveOpsRewardDtos.From(LiveOpsRewardDtos.ToShopRewards(Rewards)));
}
