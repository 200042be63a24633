using System.Text.Json.Serialization;

namespace Core.LiveOps.BrumoLeague;

/// <summary>The schema of the remote document. Each absent member falls back separately.</summary>
public sealed class BrumoLeagueBundleDto
{
    /// <summary>Without effect: the switch is <see cref="BrumoLeagueFeature"/>.</summary>
    [JsonPropertyName("brumo_league_enabled")] public bool? Enabled { get; set; }

    [JsonPropertyName("brumo_league_unlock_after_level")] public int? UnlockAfterLevel { get; set; }
    [JsonPropertyName("brumo_league_difficulty_multiplier")] public bool? DifficultyMultiplierEnabled { get; set; }
    [JsonPropertyName("brumo_league_difficulty_multiplier_normal")] public int? DifficultyMultiplierNormal { get; set; }
    [JsonPropertyName("brumo_league_difficulty_multiplier_hard")] public int? DifficultyMultiplierHard { get; set; }
    [JsonPropertyName("brumo_league_difficulty_multiplier_superhard")] public int? DifficultyMultiplierSuperHard { get; set; }
    [JsonPropertyName("brumo_league_start_day")] public int? StartDay { get; set; }
    [JsonPropertyName("brumo_league_start_hour")] public int? StartHour { get; set; }
    [JsonPropertyName("brumo_league_start_minute")] public int? StartMinute { get; set; }
    [JsonPropertyName("brumo_league_end_day")] public int? EndDay { get; set; }
    [JsonPropertyName("brumo_league_end_hour")] public int? EndHour { get; set; }
    [JsonPropertyName("brumo_league_end_minute")] public int? EndMinute { get; set; }
    [JsonPropertyName("brumo_league_min_remaining_minutes")] public int? MinRemainingMinutes { get; set; }
    [JsonPropertyName("brumo_league_max_inactivity_demotions")] public int? MaxInactivityDemotions { get; set; }
    [JsonPropertyName("brumo_league_sim_tick_minutes")] public int? SimTickMinutes { get; set; }

    // Texts that hold documents of their own; see BrumoLeagueRemoteTuning.
    [JsonPropertyName("brumo_league_tuning_bronze")] public string? TuningBronze { get; set; }
    [JsonPropertyName("brumo_league_tuning_silver")] public string? TuningSilver { get; set; }
    [JsonPropertyName("brumo_league_tuning_gold")] public string? TuningGold { get; set; }
    [JsonPropertyName("brumo_league_tuning_platinum")] public string? TuningPlatinum { get; set; }
    [JsonPropertyName("brumo_league_tuning_diamond")] public string? TuningDiamond { get; set; }
    [JsonPropertyName("brumo_league_tuning_master")] public string? TuningMaster { get; set; }
    [JsonPropertyName("brumo_league_tuning_elite")] public string? TuningElite { get; set; }
    [JsonPropertyName("brumo_league_tuning_prestige")] public string? TuningPrestige { get; set; }
    [JsonPropertyName("brumo_league_bot_names")] public string? BotNames { get; set; }

    public int? DifficultyMultiplier(int index) => index switch
    {
        0 => DifficultyMultiplierNormal,
        1 => DifficultyMultiplierHard,
        2 => DifficultyMultiplierSuperHard,
        _ => null,
    };

    public string? Tuning(BrumoLeagueTier tier) => tier switch
    {
        BrumoLeagueTier.Bronze => TuningBronze,
        BrumoLeagueTier.Silver => TuningSilver,
        BrumoLeagueTier.Gold => TuningGold,
        BrumoLeagueTier.Platinum => TuningPlatinum,
        BrumoLeagueTier.Diamond => TuningDiamond,
        BrumoLeagueTier.Master => TuningMaster,
        BrumoLeagueTier.Elite => TuningElite,
        BrumoLeagueTier.Prestige => TuningPrestige,
        _ => null,
    };
}
