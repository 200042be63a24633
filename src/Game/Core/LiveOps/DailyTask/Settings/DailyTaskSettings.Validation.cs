using Core.Gameplay;
using Core.Shop.Data;

namespace Core.LiveOps.DailyTask;

/// <summary>Problems reject a document; warnings are about values that are repaired or merely odd.</summary>
public sealed partial class DailyTaskSettings
{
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
            LiveOpsRewardDtos.Validate(spec.Rewards, label, problems, allowEmpty: false);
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
