using System.Text.Json.Serialization;

namespace Core.LiveOps.DailyTask;

/// <summary>A task in a document. Its first reward is lightning.</summary>
public class DailyTaskTaskSpecDto
{
    [JsonPropertyName("k")] public int? Kind { get; set; }

    [JsonPropertyName("d")] public int? Difficulty { get; set; }

    [JsonPropertyName("o")] public int? Obstacle { get; set; }

    [JsonPropertyName("n")] public int? Target { get; set; }

    [JsonPropertyName("r")] public List<LiveOpsRewardDto?>? Rewards { get; set; }
}
