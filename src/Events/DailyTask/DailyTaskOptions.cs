/*
 * Debug panel for the daily task week. The stage and task numbers form a selection that the
 * properties below resolve against the service's current stages at each use, so the text and the
 * buttons follow the live data. The buttons then push counters, open a stage or add a login day
 * through the service, and the last member builds the event's general rows.
 */
using Core.Economy;
using Core.LiveOps;
using Core.LiveOps.DailyTask;

namespace Core.Options;

/// <summary>The week of daily tasks; pick a stage and a task, and push its counter.</summary>
sealed class DailyTaskOptions : DebugOptions
{
    const string DailyTask = "Daily Task";

    /// <summary>
    /// Both numbers start at 1; the lookups subtract 1 to get a list index.
    /// </summary>
    int m_dailyTaskStage = 1, m_dailyTaskTask = 1;

    [Option(DailyTask, "Stage", Sort = -9, Min = 1, Max = 99)]
    public int Daily_Task_Stage
    {
        get => m_dailyTaskStage;
        // Picking a stage returns the task to 1, since the old number may not exist there. The
        // inner Max keeps the upper bound at 1 or more when there are no stages, because
        // Math.Clamp throws if the minimum exceeds the maximum.
        set => (m_dailyTaskStage, m_dailyTaskTask) = (Math.Clamp(value, 1, Math.Max(1, DailyTasks.StageCount)), 1);
    }

    [Option(DailyTask, "Task", Sort = -8, Min = 1, Max = 99)]
    public int Daily_Task_Task
    {
        get => m_dailyTaskTask;
        set => m_dailyTaskTask = Math.Clamp(value, 1, Math.Max(1, SelectedStage?.Tasks.Count ?? 1));
    }

    [Option(DailyTask, "Selected", Sort = -7)]
    public string Daily_Task_Selected
    {
        get
        {
            var week = DailyTasks;
            if (!week.HasActiveEvent) return "-";
            if (SelectedStage is not { } stage) return $"stage {m_dailyTaskStage}: no such stage";
            if (SelectedTask is not { IsValid: true } task) return $"stage {m_dailyTaskStage}: no task #{m_dailyTaskTask}";

            // Capped for display: a counter at 12 with a target of 10 reads 10/10.
            int count = Math.Min(week.GetCounter(task.Counter), task.Target);
            long opensIn = Math.Max(0, week.StageOpensAtMs(stage.Index) - TimeUtility.UnixMilliseconds);
            // The order matters: claimed wins over locked, and locked over progress, so a full
            // counter in a closed stage still reads as locked.
            string state = week.IsTaskClaimed(task.Id) ? "CLAIMED"
                : !week.IsStageUnlocked(stage.Index) ? $"locked — stage opens in {HoursAndMinutes(opensIn)}"
                : count < task.Target ? "in progress" : "CLAIMABLE";
            var rewards = Reward.ToRewards(task.Rewards).Select(static r => $"{r.Amount} {r.Type}").DefaultIfEmpty("no rewards");
            return $"'{task.Id}' {task.Counter} {count}/{task.Target} · {state} · {string.Join(" + ", rewards)}";
        }
    }

    static DailyTaskService DailyTasks => DailyTaskService.Instance;

    /// <summary>
    /// Null when the number is past the end, which can happen if the stages change after the
    /// selection was clamped.
    /// </summary>
    DailyTaskStage? SelectedStage => DailyTasks.Stages.ElementAtOrDefault(m_dailyTaskStage - 1);

    DailyTaskDefinition SelectedTask => SelectedStage?.Tasks.ElementAtOrDefault(m_dailyTaskTask - 1) ?? default;

    [Option(DailyTask, "Progress +1", Sort = -6)]
    public void Daily_Task_Progress() => DailyTasks.AddCounter(SelectedTask.Counter, 1, AnnouncementSource.ProgressInstant);

    [Option(DailyTask, "Complete Task", Sort = -5)]
    public void Daily_Task_Complete_Task() => DailyTasks.DebugSetCounter(SelectedTask.Counter, SelectedTask.Target);

    [Option(DailyTask, "Complete Stage", Sort = -4)]
    public void Daily_Task_Complete_Stage()
    {
        foreach (var task in SelectedStage?.Tasks ?? []) DailyTasks.DebugSetCounter(task.Counter, task.Target);
    }

    /// <summary>
    /// The service takes an index from 0, so selected stage 3 is passed as 2.
    /// </summary>
    [Option(DailyTask, "Open Selected Stage", Sort = -3)]
    public void Daily_Task_Open_Stage() => DailyTasks.DebugJumpToStage(m_dailyTaskStage - 1);

    [Option(DailyTask, "Add Login Day", Sort = -2)] public void Daily_Task_Add_Login_Day() => DailyTasks.DebugAddLoginDay();

    /// <summary>
    /// The stage index is raised by 1 for display, and a negative content version is reported as
    /// null.
    /// </summary>
    [Option(DailyTask)]
    static IEnumerable<OptionRow> DailyTaskRows() => new LiveOpsRows<DailyTaskService>("Daily_Task")
    {
        StatusLabel = "Event",
        Live = static week => $"stage {week.CurrentStageIndex + 1}/{week.StageCount}, {HoursAndMinutes(week.RemainingMs)} left, "
            + $"{week.Lightnings} lightning{(week.IsAcceptingProgress ? "" : ", NOT accepting progress (open the screen once)")}",
        HasResults = static week => week.HasUnseenResults,
        Reset = static week => week.DebugResetEvent(),
        EndNow = static week => week.DebugEndEventNow(),
        Window = DailyTaskConfig.DebugWindow,
        Settings = static () => DailyTaskConfig.Settings,
        Reload = DailyTaskBundle.ClearCache,
        RunningVersion = static week => week.ContentVersion >= 0 ? week.ContentVersion : null,
    }.Build();
}
