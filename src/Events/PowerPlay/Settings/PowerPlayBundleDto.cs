using System.Text.Json.Serialization;

namespace Core.LiveOps.PowerPlay;

/// <summary>A document of the race. What it leaves out comes from the layer below it.</summary>
public sealed class PowerPlayBundleDto
{
    [JsonPropertyName("power_play_content_version")] public int? ContentVersion { get; set; }
    [JsonPropertyName("power_play_unlock_level")] public int? UnlockLevel { get; set; }
    [JsonPropertyName("power_play_session_duration_minutes")] public int? SessionDurationMinutes { get; set; }
    [JsonPropertyName("power_play_normal_win_points")] public int? NormalWinPoints { get; set; }
    [JsonPropertyName("power_play_hard_win_points")] public int? HardWinPoints { get; set; }
    [JsonPropertyName("power_play_super_hard_win_points")] public int? SuperHardWinPoints { get; set; }
    [JsonPropertyName("power_play_session_cutoff_minutes")] public int? SessionCutoffMinutes { get; set; }
    [JsonPropertyName("power_play_max_win_count")] public int? MaxWinCount { get; set; }
    [JsonPropertyName("power_play_fail_ends_window")] public bool? FailEndsWindow { get; set; }
    [JsonPropertyName("power_play_success_cooldown_minutes")] public int? SuccessCooldownMinutes { get; set; }
    [JsonPropertyName("power_play_fail_cooldown_minutes")] public int? FailCooldownMinutes { get; set; }
    [JsonPropertyName("power_play_start_popup_suppression_minutes")] public int? StartPopupSuppressionMinutes { get; set; }
    [JsonPropertyName("power_play_join_infinite_lives_minutes")] public int? JoinInfiniteLivesMinutes { get; set; }
    [JsonPropertyName("power_play_bot_count")] public int? BotCount { get; set; }
    [JsonPropertyName("power_play_starts_at_app_open")] public bool? StartsAtAppOpen { get; set; }
    [JsonPropertyName("power_play_bot_names")] public List<string?>? BotNames { get; set; }
    [JsonPropertyName("power_play_bot_tiers")] public List<PowerPlayBotTierDto?>? BotTiers { get; set; }

    /// <summary>From rank 1 down.</summary>
    [JsonPropertyName("power_play_rank_rewards")] public List<PowerPlayRankRewardDto?>? RankRewards { get; set; }
}
