/*
 * Builds and sends the analytics of a ladder run: its start, progress, reached steps and
 * completion, and the views of its screen and results. The parameters are read from the current
 * state at each call, so callers must report before they change the count or step that the event
 * describes.
 */
using Core.Analytics;
using Core.Analytics.LiveOps;
using Core.Gameplay;

namespace Core.LiveOps.RoadRunner;

/// <summary>The analytics events of a run and its screens.</summary>
public sealed partial class RoadRunnerEventController
{
    readonly LiveOpsViewReport m_results = new("results");
    LiveOpsViewReport? m_screen;

    LiveOpsContext Context => new(FeatureKey, EventId, Variant: LiveOpsVariants.RoadRunner(ContentVersion));
    LiveOpsParams VersionParams => LiveOpsParams.Create().Add("config_version", ContentVersion);
    LiveOpsParams ResultsParams => LiveOpsParams.Create().Add("claimable_count", ClaimableSteps.Count);
    LiveOpsParams ScreenParams => LiveOpsParams.Create().Add("current_step", CurrentStep).Add("win_streak", ConsecutiveWins)
        .Add("claimable_count", ClaimableSteps.Count).Add("ended", IsEnded);

    public void NotifyScreenOpened(OpenCause cause)
    {
        if (!IsFeatureEnabled) return;
        // Each opening gets a fresh report, because the view's name depends on whether the intro
        // scroll is still unseen.
        m_screen = new LiveOpsViewReport(Unseen.IntroScroll ? "intro" : "main");
        m_screen.Opened(Context, cause, hasAnimation: Unseen.IntroScroll || Unseen.StepFrom != null || Unseen.Win, ScreenParams);
    }

    /// <summary>
    /// Sends nothing if no opening was reported, as when the feature was disabled at the time.
    /// </summary>
    public void NotifyScreenClosed(bool animationFinished) => m_screen?.Closed(animationFinished, ScreenParams);

    public void NotifyResultsOpened() => m_results.Opened(Context, OpenCause.Auto, hasAnimation: true, ResultsParams);

    public void NotifyResultsClosed() => m_results.Closed(animationFinished: true, ResultsParams);

    static string StepId(int index) => $"step_{index}";

    void SendStartAndJoin(bool isMigrated)
    {
        var bag = VersionParams.Add("step_count", Ladder.StepCount).Add("duration_ms", State.EndMs - State.StartMs)
            .Add("unlock_level", UnlockLevel);
        if (isMigrated) bag = bag.Add("migrated", true);
        LiveOpsAnalytics.Start(Context, bag);
        LiveOpsAnalytics.Joined(Context, "auto", bag);
    }

    /// <summary>
    /// Sent before the step advances, so the win that completes a step needing 3 is reported as 3
    /// of 3 and not as 0 of the next.
    /// </summary>
    void SendProgress(int completedLevel) =>
        LiveOpsAnalytics.Progress(Context, ConsecutiveWins, delta: 1, LevelController.SessionId, LiveOpsParams.Create()
            .Add("current_step", CurrentStep).Add("required", Ladder.RequiredAt(CurrentStep))
            .Add("completed_level", completedLevel));

    void SendStepReached(int index) =>
        LiveOpsAnalytics.StepReached(Context, StepId(index), index, "step", Ladder.RequiredAt(index), VersionParams);

    void SendCompletedIfDue()
    {
        // The flag is saved before the event goes out, so a program killed in between loses the
        // report rather than sending it twice.
        if (State.CompletedSent || !IsEnded) return;
        State.CompletedSent = true;
        Save();
        // The current step is the one being climbed, so the last one reached lies just below it: 3
        // gives 2, and 0 gives null. Opened and unopened chests together make up the number of
        // steps reached.
        LiveOpsAnalytics.Completed(Context, timeFinished: RemainingMs == 0, IsLadderFullyClaimed ? "completed" : "expired",
            userRank: null, ClaimedSteps.Count + ClaimableSteps.Count, CurrentStep >= 1 ? CurrentStep - 1 : null,
            rewardsGrantedHere: null, rewardPending: ClaimableSteps.Count > 0, grantId: null, VersionParams
                .Add("claimed_count", ClaimedSteps.Count).Add("claimable_count", ClaimableSteps.Count)
                .Add("win_streak", ConsecutiveWins));
    }
}
