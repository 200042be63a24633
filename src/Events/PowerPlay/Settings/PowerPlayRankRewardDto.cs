using System.Text.Json.Serialization;

namespace Core.LiveOps.PowerPlay;

/// <summary>What one rank pays, in a document.</summary>
public sealed record PowerPlayRankRewardDto([property: JsonPropertyName("r")] List<LiveOpsRewardDto?>? Rewards);
