using System.Text.Json.Serialization;

namespace Core.LiveOps.DailyReward;

/// <summary>The settings of the daily cards as a document; whatever is absent comes from the layer below.</summary>
public sealed class DailyRewardBundleDto
{
    [JsonPropertyName("daily_reward_content_version")] public int? ContentVersion { get; set; }
    [JsonPropertyName("daily_reward_unlock_level")] public int? UnlockLevel { get; set; }
    [JsonPropertyName("daily_reward_auto_start")] public bool? AutoStart { get; set; }
    [JsonPropertyName("daily_reward_starts_at_app_open")] public bool? StartsAtAppOpen { get; set; }
    [JsonPropertyName("daily_reward_min_session")] public int? MinSession { get; set; }
    [JsonPropertyName("daily_reward_use_local_time")] public bool? UseLocalTime { get; set; }
    [JsonPropertyName("daily_reward_duration_hours")] public int? DurationHours { get; set; }
    [JsonPropertyName("daily_reward_cooldown_hours")] public int? CooldownHours { get; set; }
    [JsonPropertyName("daily_reward_cards")] public List<DailyRewardCardDto?>? Cards { get; set; }
}
