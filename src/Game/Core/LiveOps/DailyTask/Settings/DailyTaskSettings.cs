/*
 * Merges the remote document and the local one into the settings that a new week would start with.
 * Resolve validates the remote document first, and the private constructor then picks each value
 * from remote, local or a built-in default, in that order. The weeks are taken as one list from a
 * single source, which Source records. If neither document supplies them, BuildDefaultWeek makes
 * one from DefaultStageTable.
 */
using Core.Shop.Data;

namespace Core.LiveOps.DailyTask;

/// <summary>What a new week would start with.</summary>
public sealed partial class DailyTaskSettings : LiveOpsSettings
{
    public const int DefaultLightningBarMax = 500;

    /// <summary>
    /// Seven days: 7 × 24 × 60 minutes.
    /// </summary>
    const int DefaultDurationMinutes = 10080;

    DailyTaskSettings(DailyTaskBundleDto? remote, DailyTaskBundleDto? local)
    {
        // The fallback happens only on null, and the clamp comes after it: a remote 0 becomes 1
        // and doesn't give way to the local value.
        ContentVersion = Math.Max(1, remote?.ContentVersion ?? local?.ContentVersion ?? 1);
        UnlockLevel = Math.Max(1, remote?.UnlockLevel ?? local?.UnlockLevel ?? 41);
        DurationMinutes = Math.Max(1, remote?.DurationMinutes ?? local?.DurationMinutes ?? DefaultDurationMinutes);
        AutoStart = remote?.AutoStart ?? local?.AutoStart ?? true;
        StartsAtAppOpen = remote?.StartsAtAppOpen ?? local?.StartsAtAppOpen ?? true;
        AutoJoin = remote?.AutoJoin ?? local?.AutoJoin ?? true;
        (Source, Weeks) = remote?.Weeks is { } weeks ? (LiveOpsConfigSource.Remote, weeks)
            : local?.Weeks is { Count: > 0 } shipped ? (LiveOpsConfigSource.Asset, shipped)
            : (LiveOpsConfigSource.Defaults, [BuildDefaultWeek()]);
    }

    /// <summary>The last resort, for a game without any table: wins to reach, and their coins.</summary>
    public static IReadOnlyList<(int Target, int Coins)[]> DefaultStageTable { get; } =
    [
        [(1, 50), (2, 75), (3, 100), (4, 125), (5, 150)],
        [(6, 200), (7, 225), (8, 250), (9, 275), (10, 300)],
        [(12, 350), (14, 400), (16, 450), (18, 500), (20, 550)],
        [(23, 600), (26, 700), (29, 800), (32, 900), (35, 1000)],
        [(40, 1200), (45, 1400), (50, 1600), (55, 1800), (60, 2000)],
        [(68, 2500), (76, 3000), (84, 3500), (92, 4000), (100, 4500)],
        [(110, 5000), (120, 6000), (130, 7000), (140, 8000), (150, 10000)],
    ];

    public int UnlockLevel { get; }

    public int DurationMinutes { get; }

    public bool AutoStart { get; }

    public bool StartsAtAppOpen { get; }

    public bool AutoJoin { get; }

    /// <summary>Played in turn; never empty.</summary>
    public IReadOnlyList<DailyTaskWeekDto?> Weeks { get; }

    public static DailyTaskSettings Resolve(DailyTaskBundleDto? remote, DailyTaskBundleDto? local)
    {
        var problems = new List<string>();
        if (remote != null) Validate(remote, problems);
        // A single problem discards the whole remote document, not just the faulty field. The
        // problems stay readable in RejectionProblems.
        return new DailyTaskSettings(problems.Count == 0 ? remote : null, local) { RejectionProblems = problems };
    }

    /// <summary>
    /// Each row of the table becomes a stage and each pair a task, so the first row starts with one
    /// win for 50 coins.
    /// </summary>
    public static DailyTaskWeekDto BuildDefaultWeek() => new()
    {
        Theme = (int)DailyTaskTheme.Week1,
        LightningBarMax = DefaultLightningBarMax,
        Stages = [.. DefaultStageTable.Select(static row => new DailyTaskStageDto { Tasks = [.. row.Select(DefaultTask)] })],
    };

    /// <summary>
    /// Sets neither segment's variant, so Resolve returns this same task for both segments.
    /// </summary>
    static DailyTaskTaskDto DefaultTask((int Target, int Coins) task) => new()
    {
        Kind = (int)DailyTaskCounterKind.PassLevel,
        Target = task.Target,
        Rewards = [LiveOpsRewardDto.From(new ShopReward { Type = GameResourceType.Coin, Amount = task.Coins })],
    };
}
