using System.Text.Json.Serialization;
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

    public static long DurationMs => DebugWindow.DurationMs ?? Settings.DurationMinutes * TimeSpan.MillisecondsPerMinute;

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

/// <summary>The remote document of the daily tasks.</summary>
public static class DailyTaskBundle
{
    public static LiveOpsDocument<DailyTaskBundleDto> Document { get; } = new("daily_task_config", DailyTaskService.LogTag);

    public static DailyTaskBundleDto? Doc => Document.Doc;

    public static void ClearCache() => Document.ClearCache();
}

/// <summary>A document of the daily tasks. What it leaves out comes from the layer below it.</summary>
public sealed class DailyTaskBundleDto
{
    [JsonPropertyName("daily_task_content_version")] public int? ContentVersion { get; set; }

    [JsonPropertyName("daily_task_unlock_level")] public int? UnlockLevel { get; set; }

    [JsonPropertyName("daily_task_duration_minutes")] public int? DurationMinutes { get; set; }

    [JsonPropertyName("daily_task_auto_start")] public bool? AutoStart { get; set; }

    [JsonPropertyName("daily_task_starts_at_app_open")] public bool? StartsAtAppOpen { get; set; }

    [JsonPropertyName("daily_task_auto_join")] public bool? AutoJoin { get; set; }

    [JsonPropertyName("daily_task_weeks")] public List<DailyTaskWeekDto?>? Weeks { get; set; }
}
