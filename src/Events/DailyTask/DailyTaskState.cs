using Core.Economy;

namespace Core.LiveOps.DailyTask;

/// <summary>The week on record, and what follows from it alone. It is saved under these names.</summary>
public sealed class DailyTaskState : PresentedRoundState
{
    /// <summary>Which of the legacy tables was current at the start.</summary>
    public int ConfigVersion { get; set; }

    public bool FromWeeklyRotation { get; set; }

    public int WeeklyRotationSlot { get; set; }

    public DailyTaskTheme Theme { get; set; }

    /// <summary>Copied from the settings at the start, as are the milestones and the length of the bar.</summary>
    public List<DailyTaskStage> StagesSnapshot { get; set; } = [];

    public List<LightningThresholdSnapshot> LightningThresholdsSnapshot { get; set; } = [];

    public int LightningBarMaxSnapshot { get; set; }

    public int ContentVersion { get; set; }

    public bool Joined { get; set; }

    public Dictionary<string, int> Counters { get; set; } = [];

    public List<string> ClaimedTasks { get; set; } = [];

    /// <summary>The local date, such as "2026-07-31".</summary>
    public string? LastLoginDay { get; set; }

    public int UnlockAnimShownStage { get; set; }

    public int Lightnings { get; set; }

    /// <summary>Reached and not yet paid.</summary>
    public List<int> ToBeCollectedLightningThresholds { get; set; } = [];

    public List<int> CollectedLightningThresholds { get; set; } = [];

    public Dictionary<string, string> TaskGrantIds { get; set; } = [];

    public Dictionary<int, string> ThresholdGrantIds { get; set; } = [];

    public bool IsIaaSegment { get; set; }

    /// <summary>Null in a save from before tasks were announced.</summary>
    public List<string>? AnnouncedTasks { get; set; }

    /// <summary>The week's end paid nothing that the player hadn't claimed.</summary>
    public bool EndedEmpty { get; set; }

    public bool HasSnapshot => StagesSnapshot.Count > 0;

    public int GetCounter(string? key) => string.IsNullOrEmpty(key) ? 0 : Counters.GetValueOrDefault(key);

    public IEnumerable<(int Stage, DailyTaskDefinition Task)> ListTasks() => StagesSnapshot.SelectMany(
        static (stage, index) => stage.Tasks.Where(static task => task.IsValid).Select(task => (index, task)));

    /// <summary>Done and unclaimed, whether its stage is open or not.</summary>
    public bool IsOwed(DailyTaskDefinition task) =>
        task.IsValid && GetCounter(task.Counter) >= task.Target && !ClaimedTasks.Contains(task.Id);

    /// <summary>The id is drawn when the reward is earned, and kept.</summary>
    public string GrantIdOfTask(string taskId) => GrantIdOf(TaskGrantIds, taskId);

    /// <inheritdoc cref="GrantIdOfTask"/>
    public string GrantIdOfMilestone(int threshold) => GrantIdOf(ThresholdGrantIds, threshold);

    /// <returns>Those of the tasks that are done and weren't announced before.</returns>
    public List<(int Stage, DailyTaskDefinition Task)> MarkAnnounced(IEnumerable<(int Stage, DailyTaskDefinition Task)> tasks)
    {
        var announced = AnnouncedTasks ??= [];
        var done = tasks.Where(entry => IsOwed(entry.Task) && !announced.Contains(entry.Task.Id)).ToList();
        foreach (var (_, task) in done)
        {
            announced.Add(task.Id);
            GrantIdOfTask(task.Id);
        }

        return done;
    }

    /// <summary>Owes the player the milestones that the lightning has passed.</summary>
    /// <returns>Those that are new, with their places in the table.</returns>
    public List<(int Index, int Threshold)> PassMilestones()
    {
        List<(int, int)> passed = [];
        foreach (var (index, (threshold, _, _)) in LightningThresholdsSnapshot.Index())
        {
            if (threshold < 1 || threshold > Lightnings || CollectedLightningThresholds.Contains(threshold)) continue;
            if (ToBeCollectedLightningThresholds.Contains(threshold)) continue;
            ToBeCollectedLightningThresholds.Add(threshold);
            GrantIdOfMilestone(threshold);
            passed.Add((index, threshold));
        }

        return passed;
    }

    static string GrantIdOf<TKey>(Dictionary<TKey, string> ids, TKey key) where TKey : notnull =>
        string.IsNullOrEmpty(ids.GetValueOrDefault(key)) ? ids[key] = GrantIds.New() : ids[key];
}
