using System.Text.Json.Serialization;
using Core.Economy;
using Core.Shop.Data;

namespace Core.Shop;

/// <summary>One prize of the shop's free video.</summary>
public sealed class ShopAdOfferRewardDto
{
    [JsonPropertyName("id")] public string? Id { get; set; }

    [JsonPropertyName("amount")] public long Amount { get; set; }

    [JsonPropertyName("weight")] public int Weight { get; set; }

    [JsonIgnore]
    public bool IsValid =>
        Amount > 0 && Weight > 0 && ShopProductRegistrar.TryGetResourceType(Id, out var type) && !RewardTypes.IsAdRemoval(type);

    public ShopReward ToShopReward() =>
        new() { Type = ShopProductRegistrar.TryGetResourceType(Id, out var type) ? type : GameResourceType.Coin, Amount = Amount };
}
