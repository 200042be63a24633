using System.Text.Json.Serialization;
using Core.Shop.Data;

namespace Core.LiveOps.StepOffer;

/// <summary>A step in a document.</summary>
public sealed class StepOfferStepDto
{
    [JsonPropertyName("k")] public StepOfferRewardKind Kind { get; set; }

    [JsonPropertyName("p"), JsonIgnore(Condition = JsonIgnoreCondition.WhenWritingNull)]
    public string? ProductId { get; set; }

    [JsonPropertyName("r"), JsonIgnore(Condition = JsonIgnoreCondition.WhenWritingNull)]
    public List<LiveOpsRewardDto>? Rewards { get; set; }

    [JsonIgnore] public bool IsKnownKind => Enum.IsDefined(Kind);

    public static StepOfferStepDto From(StepOfferStepConfig? step) => new()
    {
        Kind = step?.Kind ?? StepOfferRewardKind.Free,
        ProductId = step is { Kind: StepOfferRewardKind.IAP, ProductId.Length: > 0 } ? step.ProductId : null,
        Rewards = LiveOpsRewardDtos.From(step?.Rewards),
    };

    public static List<StepOfferStepDto?> FromLadder(IEnumerable<StepOfferStepConfig?>? steps) => [.. (steps ?? []).Select(From)];
}

/// <summary>A step as it is authored.</summary>
public sealed class StepOfferStepConfig
{
    [Authored] public StepOfferRewardKind Kind { get; set; }

    /// <summary>For a bought step: a row of the catalogue that is marked as a step offer's.</summary>
    [Authored] public string? ProductId { get; set; }

    [Authored] public List<ShopReward> Rewards { get; set; } = [];
}
