using System.Text.Json.Serialization;

namespace Core.LiveOps.DartNight;

/// <summary>A document of the darts. What it leaves out comes from the layer below it.</summary>
public sealed class DartNightBundleDto
{
    [JsonPropertyName("dart_night_content_version")] public int? ContentVersion { get; set; }

    [JsonPropertyName("dart_night_unlock_level")] public int? UnlockLevel { get; set; }

    [JsonPropertyName("dart_night_duration_minutes")] public int? DurationMinutes { get; set; }

    [JsonPropertyName("dart_night_bot_count")] public int? BotCount { get; set; }

    [JsonPropertyName("dart_night_max_score")] public int? MaxScore { get; set; }

    [JsonPropertyName("dart_night_auto_start")] public bool? AutoStart { get; set; }

    [JsonPropertyName("dart_night_starts_at_app_open")] public bool? StartsAtAppOpen { get; set; }

    [JsonPropertyName("dart_night_auto_join")] public bool? AutoJoin { get; set; }

    [JsonPropertyName("dart_night_multipliers")] public List<int>? Multipliers { get; set; }

    [JsonPropertyName("dart_night_steps")] public List<DartNightStepDto?>? Steps { get; set; }

    /// <summary>From rank 1 down.</summary>
    [JsonPropertyName("dart_night_rank_rewards")] public List<DartNightRankRewardDto?>? RankRewards { get; set; }
}
