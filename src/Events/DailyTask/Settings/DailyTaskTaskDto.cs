using System.Text.Json.Serialization;

namespace Core.LiveOps.DailyTask;

/// <summary>A task for everybody, or one for players who watch ads and another for the rest.</summary>
public sealed class DailyTaskTaskDto : DailyTaskTaskSpecDto
{
    [JsonPropertyName("iaa")] public DailyTaskTaskSpecDto? ForIaa { get; set; }

    [JsonPropertyName("iap")] public DailyTaskTaskSpecDto? ForIap { get; set; }

    [JsonIgnore] public bool IsSplit => ForIaa != null || ForIap != null;

    public DailyTaskTaskSpecDto? Resolve(bool iaaSegment) => !IsSplit ? this : iaaSegment ? ForIaa : ForIap;
}

/// <summary>A task in a document. Its first reward is lightning.</summary>
public class DailyTaskTaskSpecDto
{
    [JsonPropertyName("k")] public int? Kind { get; set; }

    [JsonPropertyName("d")] public int? Difficulty { get; set; }

    [JsonPropertyName("o")] public int? Obstacle { get; set; }

    [JsonPropertyName("n")] public int? Target { get; set; }

    [JsonPropertyName("r")] public List<LiveOpsRewardDto?>? Rewards { get; set; }
}
