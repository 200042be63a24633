using System.Text.Json.Serialization;
using Core.Shop.Data;

namespace Core.LiveOps.DailyReward;

/// <summary>One card of a document's pool.</summary>
/// <param name="Type">A plain number, so that one which this build doesn't know can be reported.</param>
public sealed record DailyRewardCardDto(
    [property: JsonPropertyName("t")] int Type,
    [property: JsonPropertyName("a")] long Amount,
    [property: JsonPropertyName("w")] int Weight)
{
    public static DailyRewardCardDto From(ShopReward reward, int weight) => new((int)reward.Type, reward.Amount, weight);

    public LiveOpsRewardDto ToRewardDto() => new((GameResourceType)Type, Amount);

    public ShopReward ToShopReward() => ToRewardDto().ToShopReward();
}
