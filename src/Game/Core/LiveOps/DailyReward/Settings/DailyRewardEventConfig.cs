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
        var schedule = new FixedPeriodSchedule(duration * unitMs, cooldown * unitMs);
        return settings.UseLocalTime ? new LocalSchedule(schedule) : schedule;
    }
}
