using System.Text.Json.Serialization;
using Core.Economy;
using Core.Shop.Data;

namespace Core.LiveOps.PushTheTempo;

/// <summary>One prize of the board, in a document and in the saved state.</summary>
public sealed class PushTheTempoTileDto
{
    public PushTheTempoTileDto() { }

    public PushTheTempoTileDto(GameResourceType type, long amount, IEnumerable<int>? weights = null) =>
        (Type, Amount, Weights) = ((int)type, amount, weights?.ToList());

    [JsonPropertyName("t")] public int Type { get; set; }

    [JsonPropertyName("a")] public long Amount { get; set; }

    /// <summary>The tile's weight in the first draw, the second and so on; the last one repeats. Without any it is 1.</summary>
    [JsonPropertyName("w"), JsonIgnore(Condition = JsonIgnoreCondition.WhenWritingNull)]
    public List<int>? Weights { get; set; }

    [JsonIgnore] public GameResourceType ResourceType => (GameResourceType)Type;

    [JsonIgnore] public bool IsValid => Amount > 0 && RewardTypes.IsPrize(ResourceType);

    [JsonIgnore] public bool HasAnyWeight => Weights is not { Count: > 0 } || Weights.Exists(static weight => weight > 0);

    public int WeightAt(int stage) => Weights is { Count: > 0 } ? Math.Max(0, Weights[Math.Clamp(stage, 0, Weights.Count - 1)]) : 1;

    public Reward ToReward() => new(ResourceType, Amount);

    public ShopReward ToShopReward() => new() { Type = ResourceType, Amount = Amount };

    public PushTheTempoTileDto Clone() => new(ResourceType, Amount, Weights);
}
