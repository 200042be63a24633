using Core.Shop.Data;

namespace Core.LiveOps.DailyTask;

/// <summary>Access to the settings of the daily tasks.</summary>
public static class DailyTaskConfig
{
    static readonly LiveOpsSettingsCache<DailyTaskBundleDto, DailyTaskSettings> s_settings =
        new(DailyTaskBundle.Document, DailyTaskSettings.Resolve);

    /// <summary>Set by the service.</summary>
    public static Func<DailyTaskBundleDto?>? LocalDocumentSource { get; set; }

    public static DebugWindow DebugWindow { get; } = new(DailyTaskService.Key);

    public static DailyTaskSettings Settings => s_settings.Get(LocalDocumentSource?.Invoke());

    public static long DurationMs =>
        (DebugWindow.UseDebugDuration
            ? DebugWindow.DebugDurationMinutes
            : Settings.DurationMinutes) * TimeSpan.MillisecondsPerMinute;

    /// <summary>The built-in week under the ids that events had before they kept a copy of their table.</summary>
    public static List<DailyTaskStage> BuildLegacyDefaultStages() =>
    [
        .. DailyTaskSettings.DefaultStageTable.Select(static (row, stage) => new DailyTaskStage
        {
            Index = stage,
            Tasks =
            [
                .. row.Select(task => new DailyTaskDefinition($"dt_s{stage}_win_{task.Target}", "win_count", task.Target,
                    [new ShopReward { Type = GameResourceType.Coin, Amount = task.Coins }], new(DailyTaskCounterKind.PassLevel))),
            ],
        }),
    ];
}
