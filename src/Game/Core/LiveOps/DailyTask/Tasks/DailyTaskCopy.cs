/*
 * Picks a task's text from the prefix of its counter key: obstacles, first-try wins, wins, then
 * plain counters. The category supplies the difficulty or obstacle name for the localized text.
 */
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
            // Without an obstacle type, the rest of the counter key serves as the noun, in English
            // only, with an s added unless the target is 1.
            if (obstacle != ObstacleType.None) return Loc.Get("obstacle_demolish", ("obstacle", NameOf("obstacle.", obstacle)));
            string word = counter[DailyTaskCounters.ObstaclePrefix.Length..];
            return task.Target == 1 ? $"Demolish 1 {word}" : $"Demolish {task.Target} {word}s";
        }

        if (counter.StartsWith(DailyTaskCounters.FirstTryPrefix, StringComparison.Ordinal))
            return Loc.Get("win_levels_first_try", ("difficulty", NameOf("difficulty.", difficulty)));
        if (counter.StartsWith(DailyTaskCounters.WinPrefix, StringComparison.Ordinal))
            return Loc.Get("win_levels", ("difficulty", NameOf("difficulty.", difficulty)));
        // A plain counter key doubles as its text key; an unknown one is shown raw with its
        // target.
        return DailyTaskCounters.IsPlain(counter) ? Loc.Get(counter) : $"{counter}: {task.Target}";
    }

    static string NameOf(string prefix, Enum value) => Loc.Get(prefix + value.ToString().ToLowerInvariant());
}
