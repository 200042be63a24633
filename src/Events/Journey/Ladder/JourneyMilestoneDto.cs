using System.Text.Json.Serialization;
using Core.Economy;
using Core.Shop.Data;

namespace Core.LiveOps.Journey;

/// <summary>One rung in the remote document.</summary>
public sealed class JourneyMilestoneDto
{
    [JsonPropertyName("id"), JsonIgnore(Condition = JsonIgnoreCondition.WhenWritingNull)]
    public string? Id { get; set; }

    [JsonPropertyName("l")] public int UnlockLevel { get; set; }

    [JsonPropertyName("k")] public int Kind { get; set; }

    [JsonPropertyName("r"), JsonIgnore(Condition = JsonIgnoreCondition.WhenWritingNull)]
    public List<JourneyRewardDto?>? Rewards { get; set; }

    [JsonPropertyName("m"), JsonIgnore(Condition = JsonIgnoreCondition.WhenWritingNull)]
    public string? MetaId { get; set; }

    [JsonIgnore] public JourneyRewardKind RewardKind => (JourneyRewardKind)Kind;

    [JsonIgnore] public bool IsKnownKind => Enum.IsDefined(RewardKind);

    [JsonIgnore] public bool IsMeta => RewardKind == JourneyRewardKind.Meta;

    public static JourneyMilestoneDto From(MilestoneData rung) => new()
    {
        Id = rung.Id,
        UnlockLevel = rung.UnlockLevel,
        Kind = (int)rung.Kind,
        MetaId = rung.HasBackground ? rung.MetaId : null,
        Rewards = rung.IsMeta || rung.Rewards.Count == 0
            ? null
            : [.. rung.Rewards.Select(reward => new JourneyRewardDto((int)reward.Type, reward.Amount))],
    };

    /// <summary>Reward lines that pay nothing are left out.</summary>
    public MilestoneData ToMilestoneData() => new()
    {
        Id = Id ?? "",
        UnlockLevel = UnlockLevel,
        Kind = RewardKind,
        MetaId = IsMeta ? MetaId : null,
        Rewards = IsMeta || Rewards == null
            ? []
            : [.. Rewards.OfType<JourneyRewardDto>().Where(line => line.IsValid)
                .Select(line => new ShopReward { Type = (GameResourceType)line.Type, Amount = line.Amount })],
    };
}

/// <summary>One reward line of a rung in the remote document.</summary>
public sealed record JourneyRewardDto([property: JsonPropertyName("t")] int Type, [property: JsonPropertyName("a")] long Amount)
{
    [JsonIgnore] public bool IsKnownType => Enum.IsDefined((GameResourceType)Type);

    /// <inheritdoc cref="RewardTypes.IsPrize"/>
    [JsonIgnore] public bool IsPrize => RewardTypes.IsPrize((GameResourceType)Type);

    [JsonIgnore] public bool IsValid => Amount > 0 && IsPrize;
}

/// <summary>What a rung gives. The numbers are those of the remote document.</summary>
public enum JourneyRewardKind
{
    /// <summary>Coins, boosters and the like.</summary>
    Regular = 0,

    /// <summary>A background for the menu.</summary>
    Meta = 1,
}
