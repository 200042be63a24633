using System.Text.Json.Serialization;

namespace Core.LiveOps.PowerPlay;

/// <summary>The rivals for a range of player levels, in a document.</summary>
public sealed record PowerPlayBotTierDto(
    [property: JsonPropertyName("min_level")] int? MinLevel,
    [property: JsonPropertyName("max_level")] int? MaxLevel,
    [property: JsonPropertyName("max_score")] int? MaxScore,
    [property: JsonPropertyName("bots")] List<PowerPlayBotDto?>? Bots);
