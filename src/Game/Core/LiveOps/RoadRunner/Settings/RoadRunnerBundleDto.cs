using System.Text.Json.Serialization;

namespace Core.LiveOps.RoadRunner;

/// <summary>A document of the streak ladder. What it leaves out comes from the layer below it.</summary>
public sealed record RoadRunnerBundleDto
{
    const JsonIgnoreCondition WhenAbsent = JsonIgnoreCondition.WhenWritingNull;

    [JsonPropertyName("road_runner_content_version"), JsonIgnore(Condition = WhenAbsent)]
    public int? ContentVersion { get; init; }

    [JsonPropertyName("road_runner_unlock_level"), JsonIgnore(Condition = WhenAbsent)]
    public int? UnlockLevel { get; init; }

    [JsonPropertyName("road_runner_duration_minutes"), JsonIgnore(Condition = WhenAbsent)]
    public int? DurationMinutes { get; init; }

    [JsonPropertyName("road_runner_starts_at_app_open"), JsonIgnore(Condition = WhenAbsent)]
    public bool? StartsAtAppOpen { get; init; }

    [JsonPropertyName("road_runner_steps"), JsonIgnore(Condition = WhenAbsent)]
    public List<RoadRunnerStepDto?>? Steps { get; init; }
}
