using System.Text.Json.Serialization;
using Core.Gameplay;
using Core.Shop.Data;

namespace Core.LiveOps.DailyTask;

/// <summary>What a new week would start with.</summary>
public sealed class DailyTaskSettings : LiveOpsSettings
{
    public const int DefaultLightningBarMax = 500;
    const int DefaultDurationMinutes = 10080;

    DailyTaskSettings(DailyTaskBundleDto? remote, DailyTaskBundleDto? local)
    {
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
        return new DailyTaskSettings(problems.Count == 0 ? remote : null, local) { RejectionProblems = problems };
    }

    public static DailyTaskWeekDto BuildDefaultWeek() => new()
    {
        Theme = (int)DailyTaskTheme.Week1,
        LightningBarMax = DefaultLightningBarMax,
        Stages = [.. DefaultStageTable.Select(static row => new DailyTaskStageDto { Tasks = [.. row.Select(DefaultTask)] })],
    };

    /// <summary>One problem rejects the whole document; warnings are about values that are repaired or merely odd.</summary>
    public static void Validate(DailyTaskBundleDto doc, List<string> problems, List<string>? warnings = null)
    {
        if (doc.ContentVersion < 1) problems.Add($"content version {doc.ContentVersion} — must be at least 1");
        if (doc.DurationMinutes < 1) problems.Add($"duration {doc.DurationMinutes} minutes — must be at least 1");
        if (doc.UnlockLevel < 1) warnings?.Add($"unlock level {doc.UnlockLevel} — runs as 1");
        if (doc.Weeks is []) problems.Add("the weeks list is empty — a new event would have nothing to run");

        int days = Math.Max(1, doc.DurationMinutes ?? DefaultDurationMinutes) / (int)TimeSpan.MinutesPerDay + 1;
        var check = new WeekCheck(problems, warnings, days);
        foreach (var (index, week) in (doc.Weeks ?? []).Index())
        {
            if (week == null) problems.Add($"week {index} is null");
            else check.Week(week, $"week {index}");
        }
    }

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
        string subtype = NeedsDifficulty(kind) ? $"_{difficulty}" : NeedsObstacle(kind) ? $"_{obstacle}" : "";
        return $"dt_s{stageIndex}_t{taskIndex}_{kind}{subtype}_{target}".ToLowerInvariant();
    }

    public static List<DailyTaskStage> BuildStages(DailyTaskWeekDto? week, bool iaaSegment)
    {
        var stages = week?.Stages is { Count: > 0 } ? week.Stages : BuildDefaultWeek().Stages!;
        return [.. stages.Select((stage, i) => new DailyTaskStage { Index = i, Tasks = [.. Tasks(stage, i, iaaSegment)] })];
    }

    public static List<LightningThresholdSnapshot> BuildThresholds(DailyTaskWeekDto? week) =>
    [
        .. from dto in week?.LightningThresholds ?? []
           where dto is { Threshold: > 0 }
           select new LightningThresholdSnapshot(dto.Threshold, [.. LiveOpsRewardDtos.ToShopRewards(dto.Rewards)], dto.Icon),
    ];

    public static int LightningBarMaxOf(DailyTaskWeekDto? week) => Math.Max(1, week?.LightningBarMax ?? DefaultLightningBarMax);

    public static DailyTaskTheme ThemeOf(DailyTaskWeekDto? week) =>
        (DailyTaskTheme?)week?.Theme is { } theme && Enum.IsDefined(theme) ? theme : DailyTaskTheme.Week1;

    static DailyTaskTaskDto DefaultTask((int Target, int Coins) task) => new()
    {
        Kind = (int)DailyTaskCounterKind.PassLevel,
        Target = task.Target,
        Rewards = [LiveOpsRewardDto.From(new ShopReward { Type = GameResourceType.Coin, Amount = task.Coins })],
    };

    static IEnumerable<DailyTaskDefinition> Tasks(DailyTaskStageDto? stage, int stageIndex, bool iaaSegment)
    {
        foreach (var (index, dto) in (stage?.Tasks ?? []).Index())
        {
            if (dto?.Resolve(iaaSegment) is not { Kind: not null } spec) continue;
            var (kind, target) = ((DailyTaskCounterKind)spec.Kind, spec.Target ?? 0);
            var (difficulty, obstacle) = ((LevelDifficulty)(spec.Difficulty ?? 0), (ObstacleType)(spec.Obstacle ?? 0));
            if (CounterKeyOf(kind, difficulty, obstacle) is not { } counter) continue;
            yield return new DailyTaskDefinition(TaskIdOf(stageIndex, index, kind, difficulty, obstacle, target), counter, target,
                [.. LiveOpsRewardDtos.ToShopRewards(spec.Rewards)], new DailyTaskCategory(kind, difficulty, obstacle));
        }
    }

    sealed class WeekCheck(List<string> problems, List<string>? warnings, int days)
    {
        public void Week(DailyTaskWeekDto week, string label)
        {
            if (IsUnknown<DailyTaskTheme>(week.Theme))
                problems.Add($"{label} theme {week.Theme} is not a theme this build defines");
            if (week.LightningBarMax < 1) problems.Add($"{label} bar max {week.LightningBarMax} — must be at least 1");
            if (week.Stages is not { Count: > 0 }) problems.Add($"{label} has no stages");
            foreach (var (index, stage) in (week.Stages ?? []).Index())
            {
                if (stage?.Tasks is not { Count: > 0 }) problems.Add($"{label} stage {index} has no tasks");
                foreach (var (position, task) in (stage?.Tasks ?? []).Index())
                    Task(task, $"{label} stage {index} task {position}");
            }

            int highest = 0;
            foreach (var (index, milestone) in (week.LightningThresholds ?? []).Index())
            {
                if (milestone == null) problems.Add($"{label} milestone {index} is null");
                else Milestone(milestone, $"{label} milestone {index}", highest, LightningBarMaxOf(week));
                highest = Math.Max(highest, milestone?.Threshold ?? 0);
            }
        }

        static bool IsUnknown<T>(int? number) where T : struct, Enum => number != null && !Enum.IsDefined(typeof(T), number);

        void Task(DailyTaskTaskDto? task, string label)
        {
            if (task == null) problems.Add($"{label} is null");
            else if (!task.IsSplit) Spec(task, label);
            else
            {
                if (task.ForIaa == null || task.ForIap == null)
                    problems.Add($"{label} is segment-split but lacks its {(task.ForIaa == null ? "iaa" : "iap")} variant");
                if (task.ForIaa != null) Spec(task.ForIaa, $"{label} (iaa)");
                if (task.ForIap != null) Spec(task.ForIap, $"{label} (iap)");
            }
        }

        void Spec(DailyTaskTaskSpecDto spec, string label)
        {
            if (spec.Kind == null || IsUnknown<DailyTaskCounterKind>(spec.Kind))
            {
                problems.Add(
                    label + (spec.Kind == null ? " has no kind" : $" kind {spec.Kind} is not a task kind this build defines"));
                return;
            }

            var kind = (DailyTaskCounterKind)spec.Kind;
            Subtypes(spec, kind, label);
            if (spec.Target is null or < 1)
                problems.Add($"{label} target {(object?)spec.Target ?? "(missing)"} — must be at least 1");
            if (kind == DailyTaskCounterKind.DailyLogin && spec.Target > days)
                warnings?.Add($"{label} asks for {spec.Target} login days; the event spans at most {days}");
            LiveOpsRewardDtos.Validate(spec.Rewards, label, problems, allowEmpty: false, own: GameResourceType.Lightning);
            if (spec.Rewards is [{ } first, ..] && first.Type != (int)GameResourceType.Lightning)
                problems.Add($"{label} reward 0 is type {first.Type} — it must be Lightning (what fills the bar)");
        }

        void Subtypes(DailyTaskTaskSpecDto spec, DailyTaskCounterKind kind, string label)
        {
            if (NeedsDifficulty(kind) && spec.Difficulty == null) problems.Add($"{label} is {kind} but names no difficulty");
            if (IsUnknown<LevelDifficulty>(spec.Difficulty))
                problems.Add($"{label} difficulty {spec.Difficulty} is not a difficulty this build defines");
            if (kind == DailyTaskCounterKind.PassLevelSpecial && spec.Difficulty == (int)LevelDifficulty.Normal)
                warnings?.Add($"{label} is PassLevelSpecial on Normal — that counter is never fed; use PassLevel");
            if (NeedsObstacle(kind) && spec.Obstacle == null) problems.Add($"{label} is {kind} but names no obstacle");
            if (IsUnknown<ObstacleType>(spec.Obstacle))
                problems.Add($"{label} obstacle {spec.Obstacle} is not an obstacle this build defines");
            if (NeedsObstacle(kind) && (ObstacleType?)spec.Obstacle is ObstacleType.None or ObstacleType.Wormhole)
                warnings?.Add($"{label} counts {(ObstacleType?)spec.Obstacle} obstacles — that counter never moves");
        }

        void Milestone(DailyTaskThresholdDto milestone, string label, int previous, int barMax)
        {
            if (milestone.Threshold <= previous)
            {
                problems.Add($"{label} unlocks at {milestone.Threshold}, not above the previous milestone's {previous} — "
                    + "milestones are cumulative and must strictly increase");
            }

            if (milestone.Threshold > barMax)
                problems.Add(
                    $"{label} unlocks at {milestone.Threshold}, above the bar max {barMax} — its marker would sit off the bar");
            if (milestone.Icon < 0) warnings?.Add($"{label} icon index {milestone.Icon} — the marker art is matched instead");
            if (milestone.Rewards is not { Count: > 0 }) warnings?.Add($"{label} grants nothing");
            LiveOpsRewardDtos.Validate(milestone.Rewards, label, problems, allowEmpty: true);
        }
    }
}

/// <summary>A stage in a document.</summary>
public sealed class DailyTaskStageDto
{
    [JsonPropertyName("t")] public List<DailyTaskTaskDto?>? Tasks { get; set; }
}

/// <summary>All that one event plays.</summary>
public sealed class DailyTaskWeekDto
{
    [JsonPropertyName("th")] public int? Theme { get; set; }

    [JsonPropertyName("bm")] public int? LightningBarMax { get; set; }

    [JsonPropertyName("s")] public List<DailyTaskStageDto?>? Stages { get; set; }

    [JsonPropertyName("lt")] public List<DailyTaskThresholdDto?>? LightningThresholds { get; set; }
}
