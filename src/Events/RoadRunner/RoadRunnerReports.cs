using Core.Analytics;
using Core.Analytics.LiveOps;
using Core.Economy;
using Core.Gameplay;

namespace Core.LiveOps.RoadRunner;

/// <summary>The analytics events of a run and its screens.</summary>
sealed class RoadRunnerReports(RoadRunnerEventController runner)
{
    readonly LiveOpsViewReport m_results = new("results");
    LiveOpsViewReport? m_screen;

    LiveOpsContext Context =>
        new(runner.FeatureKey, runner.EventId, Variant: LiveOpsVariants.RoadRunner(runner.ContentVersion));

    LiveOpsParams VersionParams => LiveOpsParams.Create().Add("config_version", runner.ContentVersion);

    LiveOpsParams ResultsParams => LiveOpsParams.Create().Add("claimable_count", runner.ClaimableSteps.Count);

    LiveOpsParams ScreenParams => LiveOpsParams.Create()
        .Add("current_step", runner.CurrentStep).Add("win_streak", runner.ConsecutiveWins)
        .Add("claimable_count", runner.ClaimableSteps.Count).Add("ended", runner.IsEnded);

    public void ScreenOpened(OpenCause cause)
    {
        var unseen = runner.Unseen;
        m_screen = new LiveOpsViewReport(unseen.IntroScroll ? "intro" : "main");
        m_screen.Opened(Context, cause, hasAnimation: unseen.IntroScroll || unseen.StepFrom != null || unseen.Win, ScreenParams);
    }

    public void ScreenClosed(bool animationFinished) => m_screen?.Closed(animationFinished, ScreenParams);

    public void ResultsOpened() => m_results.Opened(Context, OpenCause.Auto, hasAnimation: true, ResultsParams);

    public void ResultsClosed() => m_results.Closed(animationFinished: true, ResultsParams);

    /// <summary>The player takes part from the start.</summary>
    /// <param name="isMigrated">The run was saved by a version that didn't report it.</param>
    public void SendStartAndJoin(bool isMigrated)
    {
        var state = runner.State;
        var parameters = VersionParams.Add("step_count", runner.Ladder.StepCount)
            .Add("duration_ms", state.EndMs - state.StartMs).Add("unlock_level", runner.UnlockLevel)
            .AddIfTrue("migrated", isMigrated);
        LiveOpsAnalytics.Start(Context, parameters);
        LiveOpsAnalytics.Joined(Context, "auto", parameters);
    }

    public void SendProgress(int completedLevel) =>
        LiveOpsAnalytics.Progress(Context, runner.ConsecutiveWins, delta: 1, LevelController.SessionId, LiveOpsParams.Create()
            .Add("current_step", runner.CurrentStep).Add("required", runner.Ladder.RequiredAt(runner.CurrentStep))
            .Add("completed_level", completedLevel));

    public void SendStepReached(int index) => LiveOpsAnalytics.StepReached(
        Context, StepId(index), index, "step", runner.Ladder.RequiredAt(index), VersionParams);

    public void SendStepCompleted(int index, bool isAutoClaim, IReadOnlyList<Reward> rewards, string grantId) =>
        LiveOpsAnalytics.StepCompleted(Context, StepId(index), index, "step", isAutoClaim, rewards, grantId);

    public void SendCompleted()
    {
        int claimed = runner.ClaimedSteps.Count, claimable = runner.ClaimableSteps.Count;
        LiveOpsAnalytics.Completed(Context, timeFinished: runner.RemainingMs == 0,
            runner.IsLadderFullyClaimed ? "completed" : "expired", userRank: null, claimed + claimable,
            runner.CurrentStep >= 1 ? runner.CurrentStep - 1 : null, rewardsGrantedHere: null, rewardPending: claimable > 0,
            grantId: null, VersionParams.Add("claimed_count", claimed).Add("claimable_count", claimable)
                .Add("win_streak", runner.ConsecutiveWins));
    }

    static string StepId(int index) => $"step_{index}";
}
