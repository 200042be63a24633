using System.Text.Json.Serialization;

namespace Core.LiveOps.DartNight;

/// <summary>A step of the track in a document. Its target counts from the start of the night.</summary>
public sealed record DartNightStepDto(
    [property: JsonPropertyName("s")] int TargetScore, [property: JsonPropertyName("r")] List<LiveOpsRewardDto>? Rewards);
