/*
 * Carries one week as stored under short JSON keys; any field may be null, and DailyTaskSettings
 * supplies the fallback when it reads them.
 */
using System.Text.Json.Serialization;

namespace Core.LiveOps.DailyTask;

/// <summary>All that one event plays.</summary>
public sealed class DailyTaskWeekDto
{
    [JsonPropertyName("th")] public int? Theme { get; set; }

    [JsonPropertyName("bm")] public int? LightningBarMax { get; set; }

    [JsonPropertyName("s")] public List<DailyTaskStageDto?>? Stages { get; set; }

    [JsonPropertyName("lt")] public List<DailyTaskThresholdDto?>? LightningThresholds { get; set; }
}
