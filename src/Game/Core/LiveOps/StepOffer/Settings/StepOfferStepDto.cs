/*
 * Holds one step under the short JSON keys k, p and r, and turns authored steps into that form.
 * Authored ladders can thus pass through the same settings code as remote ones.
 */
using System.Text.Json.Serialization;

namespace Core.LiveOps.StepOffer;

/// <summary>A step in a document.</summary>
public sealed class StepOfferStepDto
{
    [JsonPropertyName("k")] public StepOfferRewardKind Kind { get; set; }

    [JsonPropertyName("p"), JsonIgnore(Condition = JsonIgnoreCondition.WhenWritingNull)]
    public string? ProductId { get; set; }

    [JsonPropertyName("r"), JsonIgnore(Condition = JsonIgnoreCondition.WhenWritingNull)]
    public List<LiveOpsRewardDto>? Rewards { get; set; }

    /// <summary>
    /// A number read from JSON can be cast to the enum without naming a member, so the validator
    /// asks this before it trusts Kind.
    /// </summary>
    [JsonIgnore] public bool IsKnownKind => Enum.IsDefined(Kind);

    /// <summary>
    /// A null step becomes a Free one, and a product id left on a step that isn't bought is not
    /// carried over.
    /// </summary>
    public static StepOfferStepDto From(StepOfferStepConfig? step) => new()
    {
        Kind = step?.Kind ?? StepOfferRewardKind.Free,
        ProductId = step is { Kind: StepOfferRewardKind.IAP, ProductId.Length: > 0 } ? step.ProductId : null,
        Rewards = LiveOpsRewardDtos.From(step?.Rewards),
    };

    public static List<StepOfferStepDto?> FromLadder(IEnumerable<StepOfferStepConfig?>? steps) => [.. (steps ?? []).Select(From)];
}
