using System.Text.Json.Serialization;

namespace Core.LiveOps.DailyTask;

/// <summary>A milestone of the lightning bar in a document.</summary>
public sealed class DailyTaskThresholdDto
{
    [JsonPropertyName("n")] public int Threshold { get; set; }

    [JsonPropertyName("i")] public int? Icon { get; set; }

    [JsonPropertyName("r")] public List<LiveOpsRewardDto?>? Rewards { get; set; }
}
