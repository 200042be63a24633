using System.Text.Json.Serialization;

namespace Core.LiveOps.ProgressOffer;

/// <summary>One stage in a document. Its wins count from the start of the offer, not from the stage before.</summary>
public sealed record ProgressOfferStageDto(
    [property: JsonPropertyName("w")] int TargetWins, [property: JsonPropertyName("r")] List<LiveOpsRewardDto>? Rewards);
