using System.Text.Json.Serialization;

namespace Core.LiveOps.PowerPlay;

/// <summary>How one rival scores, in a document.</summary>
public sealed record PowerPlayBotDto(
    [property: JsonPropertyName("progress")] int[]? Progress,
    [property: JsonPropertyName("probability")] float[]? Probability,
    [property: JsonPropertyName("cooldown_minutes")] int? CooldownMinutes,
    [property: JsonPropertyName("warmup_minutes")] int? WarmupMinutes);
