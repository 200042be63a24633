using System.Text.Json.Serialization;
using Core.Shop.Data;

namespace Core.LiveOps.DailyReward;

/// <summary>The settings of the daily cards as they are now.</summary>
public static class DailyRewardEventConfig
{
    static readonly LiveOpsSettingsCache<DailyRewardBundleDto, DailyRewardSettings> s_cache =
        new(DailyRewardBundle.Document, DailyRewardSettings.Resolve);

    public static DailyRewardsRewardConfig? RewardConfig { get; set; }

    public static DebugWindow DebugWindow { get; } = new("daily_reward");

    public static DailyRewardSettings Settings => s_cache.Get(LocalDocument);

    /// <summary>The asset's settings alone, for runs that were saved without their cards.</summary>
    public static DailyRewardSettings LegacySettings => DailyRewardSettings.Resolve(null, LocalDocument);

    static DailyRewardBundleDto? LocalDocument => RewardConfig != null ? RewardConfig.Document : null;

    public static List<DailyRewardCardSnapshot?> CaptureCardSnapshot() => CopyCards(Settings.Cards);

    public static List<DailyRewardCardSnapshot?> CopyCards(IEnumerable<DailyRewardCardSnapshot?>? cards) =>
    [
        .. (cards ?? []).Select(static card => new DailyRewardCardSnapshot
        {
            Reward = card?.Reward is { } reward ? new ShopReward { Type = reward.Type, Amount = reward.Amount } : null,
            Weight = card?.Weight ?? 0,
        }),
    ];

    public static IProgressOfferSchedule GetSchedule()
    {
        var settings = Settings;
        var (duration, cooldown, unitMs) = DebugWindow.UseDebugDuration
            ? (DebugWindow.DebugDurationMinutes, DebugWindow.DebugCooldownMinutes, TimeSpan.MillisecondsPerMinute)
            : (settings.DurationHours, settings.CooldownHours, TimeSpan.MillisecondsPerHour);
        return new FixedPeriodSchedule(duration * unitMs, cooldown * unitMs, useLocalTime: settings.UseLocalTime);
    }
}

/// <summary>The remote document of the daily cards.</summary>
public static class DailyRewardBundle
{
    public static LiveOpsDocument<DailyRewardBundleDto> Document { get; } =
        new("daily_reward_config", DailyRewardEventService.LogTag);

    public static DailyRewardBundleDto? Doc => Document.Doc;

    public static void ClearCache() => Document.ClearCache();
}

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

/// <summary>One card of the pool, as it is authored and as a run saves it.</summary>
public sealed class DailyRewardCardSnapshot
{
    /// <summary>Null for an empty slot, which is never drawn or dealt.</summary>
    [Authored] public ShopReward? Reward { get; set; }

    /// <summary>The card's chance of being won, relative to the others.</summary>
    [Authored] public int Weight { get; set; }
}
