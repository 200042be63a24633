using System.Text.Json.Serialization;

namespace Core.LiveOps.DartNight;

/// <summary>What one rank wins, in a document.</summary>
public sealed record DartNightRankRewardDto([property: JsonPropertyName("r")] List<LiveOpsRewardDto>? Rewards);
