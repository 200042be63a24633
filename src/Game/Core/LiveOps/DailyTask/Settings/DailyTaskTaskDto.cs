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
