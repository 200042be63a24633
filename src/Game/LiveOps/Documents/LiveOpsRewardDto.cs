using System.Text.Json.Serialization;
using Core.Economy;
using Core.Shop.Data;

namespace Core.LiveOps;

/// <summary>One line of rewards in a document.</summary>
public sealed class LiveOpsRewardDto
{
    public LiveOpsRewardDto() { }

    public LiveOpsRewardDto(GameResourceType type, long amount) => (Type, Amount) = ((int)type, amount);

    /// <summary>A plain number, so that one which this build doesn't know can be reported.</summary>
    [JsonPropertyName("t")] public int Type { get; set; }

    [JsonPropertyName("a")] public long Amount { get; set; }

    [JsonIgnore] public bool IsKnownType => Enum.IsDefined((GameResourceType)Type);

    /// <inheritdoc cref="RewardTypes.IsPrize"/>
    [JsonIgnore] public bool IsPrize => RewardTypes.IsPrize((GameResourceType)Type);

    public static LiveOpsRewardDto From(ShopReward reward) => new(reward.Type, reward.Amount);

    public ShopReward ToShopReward() => new() { Type = (GameResourceType)Type, Amount = Amount };
}
