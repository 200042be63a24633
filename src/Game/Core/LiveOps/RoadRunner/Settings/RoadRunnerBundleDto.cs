using System.Text.Json.Serialization;

namespace Core.LiveOps.RoadRunner;

/// <summary>A document of the streak ladder. What it leaves out comes from the layer below it.</summary>
public sealed record RoadRunnerBundleDto(
    [property: JsonPropertyName("road_runner_content_version")] int? ContentVersion,
    [property: JsonPropertyName("road_runner_unlock_level")] int? UnlockLevel,
    [property: JsonPropertyName("road_runner_duration_minutes")] int? DurationMinutes,
    [property: JsonPropertyName("road_runner_steps")] List<RoadRunnerStepDto?>? Steps);
