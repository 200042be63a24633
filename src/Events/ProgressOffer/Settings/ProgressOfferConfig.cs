using System.Text.Json.Serialization;
using Core.Economy;

namespace Core.LiveOps.ProgressOffer;

/// <summary>The progress offer's settings as they are now.</summary>
public static class ProgressOfferConfig
{
    static readonly LiveOpsSettingsCache<ProgressOfferBundleDto, ProgressOfferSettings> s_cache =
        new(ProgressOfferBundle.Document, ProgressOfferSettings.Resolve);

    public static ProgressOfferBundleDto? LocalDocument { get; private set; }

    public static ProgressOfferSettings Settings => s_cache.Get(LocalDocument);

    public static long MinRemainingMs => Settings.MinRemainingMinutes * TimeSpan.MillisecondsPerMinute;

    public static long FirstInstanceDurationMs => Settings.FirstInstanceMinutes * TimeSpan.MillisecondsPerMinute;

    public static long DailyReshowCooldownMs => Settings.DailyReshowCooldownMinutes * TimeSpan.MillisecondsPerMinute;

    public static bool UseDebugDuration => Config.Get("progress_offer_debug_duration", false);

    public static int DebugDurationMinutes => Config.Get("progress_offer_debug_duration_minutes", 3);

    public static int DebugDurationCooldownMinutes => Config.Get("progress_offer_debug_duration_cooldown_minutes", 1);

    public static void SetBackup(ProgressOfferRewardConfig? nonPayer, ProgressOfferRewardConfig? payer, int contentVersion) =>
        LocalDocument = ProgressOfferRewardConfig.BuildLocalDocument(nonPayer, payer, contentVersion);

    public static IProgressOfferSchedule GetSchedule()
    {
        if (UseDebugDuration)
        {
            return new FixedPeriodSchedule(
                DebugDurationMinutes * TimeSpan.MillisecondsPerMinute,
                DebugDurationCooldownMinutes * TimeSpan.MillisecondsPerMinute);
        }

        var settings = Settings;
        return new WeeklyWindowSchedule((DayOfWeek)settings.StartDay, new TimeSpan(settings.StartHour, settings.StartMinute, 0),
            (DayOfWeek)settings.EndDay, new TimeSpan(settings.EndHour, settings.EndMinute, 0));
    }

    public static List<ProgressOfferStageSnapshot> CaptureStageSnapshot(bool payer) => CopyStages(Settings.GetStages(payer));

    public static List<ProgressOfferStageSnapshot> CopyStages(IEnumerable<ProgressOfferStageSnapshot> source) =>
    [
        .. from stage in source
           select new ProgressOfferStageSnapshot { TargetWins = stage.TargetWins, Rewards = LiveOpsRewardDtos.Copy(stage.Rewards) },
    ];

    public static ProgressOfferStage[] BuildStages(IEnumerable<ProgressOfferStageSnapshot> snapshot) =>
    [
        .. snapshot.Select(static (stage, index) =>
            new ProgressOfferStage(index, Math.Max(1, stage.TargetWins), Reward.ToRewards(stage.Rewards))),
    ];
}

/// <summary>The remote document of the progress offer.</summary>
public static class ProgressOfferBundle
{
    public static LiveOpsDocument<ProgressOfferBundleDto> Document { get; } =
        new("progress_offer_config", ProgressOfferService.LogTag);

    public static ProgressOfferBundleDto? Doc => Document.Doc;

    public static void ClearCache() => Document.ClearCache();
}

/// <summary>The progress offer's settings as a document; whatever is absent comes from the layer below.</summary>
public sealed class ProgressOfferBundleDto
{
    [JsonPropertyName("progress_offer_content_version")] public int? ContentVersion { get; set; }
    [JsonPropertyName("progress_offer_unlock_level")] public int? UnlockLevel { get; set; }
    [JsonPropertyName("progress_offer_auto_start")] public bool? AutoStart { get; set; }
    [JsonPropertyName("progress_offer_starts_at_app_open")] public bool? StartsAtAppOpen { get; set; }
    [JsonPropertyName("progress_offer_min_remaining_minutes")] public int? MinRemainingMinutes { get; set; }
    [JsonPropertyName("progress_offer_first_instance_minutes")] public int? FirstInstanceMinutes { get; set; }
    [JsonPropertyName("progress_offer_daily_reshow_enabled")] public bool? DailyReshowEnabled { get; set; }
    [JsonPropertyName("progress_offer_daily_reshow_cooldown_minutes")] public int? DailyReshowCooldownMinutes { get; set; }
    [JsonPropertyName("progress_offer_start_day")] public int? StartDay { get; set; }
    [JsonPropertyName("progress_offer_start_hour")] public int? StartHour { get; set; }
    [JsonPropertyName("progress_offer_start_minute")] public int? StartMinute { get; set; }
    [JsonPropertyName("progress_offer_end_day")] public int? EndDay { get; set; }
    [JsonPropertyName("progress_offer_end_hour")] public int? EndHour { get; set; }
    [JsonPropertyName("progress_offer_end_minute")] public int? EndMinute { get; set; }
    [JsonPropertyName("progress_offer_stages")] public List<ProgressOfferStageDto?>? Stages { get; set; }
    [JsonPropertyName("progress_offer_payer_stages")] public List<ProgressOfferStageDto?>? PayerStages { get; set; }
}
