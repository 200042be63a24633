using System.Text.Json.Serialization;

namespace Core.LiveOps.DailyTask;

/// <summary>A document of the daily tasks. What it leaves out comes from the layer below it.</summary>
public sealed class DailyTaskBundleDto
{
    [JsonPropertyName("daily_task_content_version")] public int? ContentVersion { get; set; }

    [JsonPropertyName("daily_task_unlock_level")] public int? UnlockLevel { get; set; }

    [JsonPropertyName("daily_task_duration_minutes")] public int? DurationMinutes { get; set; }

    [JsonPropertyName("daily_task_auto_start")] public bool? AutoStart { get; set; }

    [JsonPropertyName("daily_task_starts_at_app_open")] public bool? StartsAtAppOpen { get; set; }

    [JsonPropertyName("daily_task_auto_join")] public bool? AutoJoin { get; set; }

    [JsonPropertyName("daily_task_weeks")] public List<DailyTaskWeekDto?>? Weeks { get; set; }
}
