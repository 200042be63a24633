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

    /// <summary>A stage that a damaged save lacks keeps its place, since claims are saved by index.</summary>
    public static ProgressOfferStage[] BuildStages(IEnumerable<ProgressOfferStageSnapshot?> snapshot) =>
    [
        .. snapshot.Select(static (stage, index) =>
            new ProgressOfferStage(index, Math.Max(1, stage?.TargetWins ?? 1), Reward.ToRewards(stage?.Rewards))),
    ];
}
