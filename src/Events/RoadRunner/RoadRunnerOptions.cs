using Core.LiveOps;
using Core.LiveOps.RoadRunner;

namespace Core.Options;

/// <summary>The standing of the streak ladder, and ways up it.</summary>
sealed class RoadRunnerOptions : DebugOptions
{
    const string RoadRunner = "Road Runner", RoadRunnerWinStreakVar = "Int_ConsecutiveWinCount";

    [Option(RoadRunner, "Status", Sort = 1)]
    public string Road_Runner_Status =>
        Lighthouse.Ladder.StepCount == 0 ? "no ladder (no road_runner_config steps, no RoadRunnerConfig wired)"
        : !Lighthouse.IsUnlocked ? $"locked — unlocks at level {Lighthouse.UnlockLevel}"
        : !Lighthouse.HasEvent ? "no event yet"
        : Lighthouse.IsEnded ? $"ENDED — {DescribeClimb(Lighthouse)}{(Lighthouse.HasPendingEndRewards ? ", results pending" : "")}"
        : $"LIVE — {DescribeClimb(Lighthouse)}, {HoursAndMinutes(Lighthouse.RemainingMs)} left";

    [Option(RoadRunner, "Win Streak", Sort = 2, Min = 0, Max = 999)]
    public int Road_Runner_Win_Streak
    {
        get => Variable.Get<IntVariable>(RoadRunnerWinStreakVar).Value;
        set => Variable.Get<IntVariable>(RoadRunnerWinStreakVar).Value = Math.Max(0, value);
    }

    static RoadRunnerEventController Lighthouse => RoadRunnerEventController.Instance;

    [Option(RoadRunner, "Add Win", Sort = 3)]
    public void Road_Runner_Add_Win()
    {
        Road_Runner_Win_Streak++;
        Lighthouse.OnLevelWon(Lighthouse.PlayerLevel);
    }

    [Option(RoadRunner, "Complete Current Step", Sort = 4)]
    public void Road_Runner_Complete_Step() => Lighthouse.DebugMakeCurrentStepClaimable();

    [Option(RoadRunner, "Reset Event", Sort = 5)] public void Road_Runner_Reset_Event() => Lighthouse.StartNewEvent();
    [Option(RoadRunner, "End Event Now", Sort = 6)] public void Road_Runner_End_Event_Now() => Lighthouse.FinishEventNow();

    [Option(RoadRunner, "Show Start Popup", Sort = 7)]
    public void Road_Runner_Show_Start_Popup()
    {
        if (UIController.Instance != null) UIController.Instance.RoadRunnerStartPopup.Show();
    }

    [Option(RoadRunner)]
    static IEnumerable<OptionRow> RoadRunnerRows() => new LiveOpsRows<RoadRunnerEventController>("Road_Runner")
    {
        Settings = static () => RoadRunnerSettings.Current,
        Reload = RoadRunnerBundle.ClearCache,
        RunningVersion = static run => run.HasEvent ? run.ContentVersion : null,
    }.Build();

    static string DescribeClimb(RoadRunnerEventController run) => run.Ladder.HasStep(run.CurrentStep)
        ? $"step {run.CurrentStep + 1}/{run.Ladder.StepCount}, streak "
            + $"{run.ConsecutiveWins}/{run.Ladder.RequiredAt(run.CurrentStep)}"
        : $"ladder finished ({run.ClaimedSteps.Count} claimed, {run.ClaimableSteps.Count} unclaimed)";
}
