using Core.Gameplay;
using Core.Texts;

namespace Core.LiveOps.DailyTask;

/// <summary>The short description of a task. The amount is shown on the task's bar instead.</summary>
public static class DailyTaskCopy
{
    public static string Describe(DailyTaskDefinition task)
    {
        string counter = task.Counter ?? "";
        var (_, difficulty, obstacle) = task.Category;
        if (counter.StartsWith(DailyTaskCounters.ObstaclePrefix, StringComparison.Ordinal))
        {
            var toy = ToyKind.Of(obstacle);
            if (toy != null) return Loc.Get("obstacle_demolish", ("obstacle", toy.Label));
            string word = counter[DailyTaskCounters.ObstaclePrefix.Length..];
            return task.Target == 1 ? $"Demolish 1 {word}" : $"Demolish {task.Target} {word}s";
        }

        if (counter.StartsWith(DailyTaskCounters.FirstTryPrefix, StringComparison.Ordinal))
            return Loc.Get("win_levels_first_try", ("difficulty", NameOf(difficulty)));
        if (counter.StartsWith(DailyTaskCounters.WinPrefix, StringComparison.Ordinal))
            return Loc.Get("win_levels", ("difficulty", NameOf(difficulty)));
        return DailyTaskCounters.IsPlain(counter) ? Loc.Get(counter) : $"{counter}: {task.Target}";
    }

    static string NameOf(LevelDifficulty difficulty) => Loc.Get("difficulty." + difficulty.ToString().ToLowerInvariant());
}
