using System.Text.Json.Serialization;

namespace Core.LiveOps.DailyTask;

/// <summary>A stage in a document.</summary>
public sealed class DailyTaskStageDto
{
    [JsonPropertyName("t")] public List<DailyTaskTaskDto?>? Tasks { get; set; }
}
