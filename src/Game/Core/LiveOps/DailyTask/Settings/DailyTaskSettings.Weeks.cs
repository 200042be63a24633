/*
 * Turns one week's document into what the event plays: stages of tasks, the lightning milestones,
 * the bar's length and the theme. BuildStages walks the stages, and Tasks resolves each task for
 * the player's segment, finds its counter through CounterKeyOf and names it through TaskIdOf. Gaps
 * in the document fall back to defaults or are skipped, without an exception for a null week,
 * stage or task.
 */
using Core.Gameplay;

namespace Core.LiveOps.DailyTask;

/// <summary>Turns the week of a document into stages, tasks and milestones.</summary>
public sealed partial class DailyTaskSettings
{
    public static bool NeedsDifficulty(DailyTaskCounterKind kind) =>
        kind is DailyTaskCounterKind.PassLevelSpecial or DailyTaskCounterKind.PassLevelFirstTrySpecial;

    public static bool NeedsObstacle(DailyTaskCounterKind kind) => kind == DailyTaskCounterKind.BreakObstacleSpecial;

    public static string? CounterKeyOf(DailyTaskCounterKind kind, LevelDifficulty difficulty, ObstacleType obstacle) =>
        kind switch
        {
            DailyTaskCounterKind.PassLevelSpecial => DailyTaskCounters.WinCountOf($"{difficulty}"),
            DailyTaskCounterKind.PassLevelFirstTrySpecial => DailyTaskCounters.WinFirstTryOf($"{difficulty}"),
            DailyTaskCounterKind.BreakObstacleSpecial => DailyTaskCounters.ObstacleDemolishedOf($"{obstacle}"),
            _ => DailyTaskCounters.PlainKeyOf(kind),
        };

    /// <summary>Claims go by this, so a task that moves or changes its target is a new task.</summary>
    public static string TaskIdOf(
        int stageIndex, int taskIndex, DailyTaskCounterKind kind, LevelDifficulty difficulty, ObstacleType obstacle, int target)
    {
        // Only kinds that need a subtype carry one in the id. The third task of the first stage,
        // PassLevel with target 3, becomes dt_s0_t2_passlevel_3.
        string subtype = NeedsDifficulty(kind) ? $"_{difficulty}" : NeedsObstacle(kind) ? $"_{obstacle}" : "";
        return $"dt_s{stageIndex}_t{taskIndex}_{kind}{subtype}_{target}".ToLowerInvariant();
    }

    public static List<DailyTaskStage> BuildStages(DailyTaskWeekDto? week, bool iaaSegment)
    {
        // A missing or empty stage list is replaced by the default week. A null stage stays as a
        // stage without tasks, so later stages keep their index.
        var stages = week?.Stages is { Count: > 0 } ? week.Stages : BuildDefaultWeek().Stages!;
        return [.. stages.Select((stage, i) => new DailyTaskStage { Index = i, Tasks = [.. Tasks(stage, i, iaaSegment)] })];
    }

    public static List<LightningThresholdSnapshot> BuildThresholds(DailyTaskWeekDto? week) =>
    [
        .. from dto in week?.LightningThresholds ?? []
           where dto is { Threshold: > 0 }
           select new LightningThresholdSnapshot(dto.Threshold, [.. LiveOpsRewardDtos.ToShopRewards(dto.Rewards)], dto.Icon),
    ];

    /// <summary>
    /// Null gives 500, while zero or a negative number gives 1.
    /// </summary>
    public static int LightningBarMaxOf(DailyTaskWeekDto? week) => Math.Max(1, week?.LightningBarMax ?? DefaultLightningBarMax);

    public static DailyTaskTheme ThemeOf(DailyTaskWeekDto? week) =>
        (DailyTaskTheme?)week?.Theme is { } theme && Enum.IsDefined(theme) ? theme : DailyTaskTheme.Week1;

    static IEnumerable<DailyTaskDefinition> Tasks(DailyTaskStageDto? stage, int stageIndex, bool iaaSegment)
    {
        foreach (var (index, dto) in (stage?.Tasks ?? []).Index())
        {
            // Drops null tasks, tasks without a kind, and split tasks that have nothing for this
            // segment. The index still counts them, so the ids of later tasks don't shift.
            if (dto?.Resolve(iaaSegment) is not { Kind: not null } spec) continue;
            var (kind, target) = ((DailyTaskCounterKind)spec.Kind, spec.Target ?? 0);
            var (difficulty, obstacle) = ((LevelDifficulty)(spec.Difficulty ?? 0), (ObstacleType)(spec.Obstacle ?? 0));
            // A kind without a counter key can't be counted, so its task is left out.
            if (CounterKeyOf(kind, difficulty, obstacle) is not { } counter) continue;
            yield return new DailyTaskDefinition(TaskIdOf(stageIndex, index, kind, difficulty, obstacle, target), counter, target,
                [.. LiveOpsRewardDtos.ToShopRewards(spec.Rewards)], new DailyTaskCategory(kind, difficulty, obstacle));
        }
    }
}
