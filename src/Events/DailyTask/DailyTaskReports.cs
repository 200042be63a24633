using Core.Analytics;
using Core.Analytics.LiveOps;

namespace Core.LiveOps.DailyTask;

/// <summary>The analytics events of a week and its screens.</summary>
sealed class DailyTaskReports(DailyTaskService week)
{
    const string TaskStep = "step", MilestoneStep = "threshold";

    readonly LiveOpsViewReport m_results = new("results");

    LiveOpsViewReport? m_screen;

    /// <summary>Reported with the next opening of the screen.</summary>
    public string? NextOpenReason { get; set; }

    DailyTaskState State => week.State;

    LiveOpsContext Context => new(week.FeatureKey, State.EventId,
        Variant: LiveOpsVariants.DailyTask(State.FromWeeklyRotation, State.WeeklyRotationSlot, State.ConfigVersion));

    public static string MilestoneId(int threshold) => $"lightning_{threshold}";

    public void ScreenOpened(OpenCause cause)
    {
        (string? reason, NextOpenReason) = (NextOpenReason, null);
        if (!State.HasEvent) return;
        m_screen = new LiveOpsViewReport(week.NeedsStartIntro ? "intro" : week.HasUnseenResults ? "results" : "main");
        m_screen.Opened(Context, cause, hasAnimation: week.PendingUnlockAnimationStage >= 0, LiveOpsParams.Create()
            .Add("stage_index", week.CurrentStageIndex).Add("claimable_count", week.ClaimableTaskCount)
            .Add("lightnings", State.Lightnings).Add("login_days", State.GetCounter(DailyTaskCounters.DailyLogin))
            .Add("reason", reason));
    }

    public void ScreenClosed(bool animationFinished) => m_screen?.Closed(animationFinished);

    public void TutorialOpened()
    {
        if (State.HasEvent)
            LiveOpsAnalytics.PopupOpen(Context, "intro", LiveOpsAnalytics.Method(OpenCause.Manual), hasAnimation: false,
                isTutorial: true);
    }

    public void ResultsOpened()
    {
        if (!State.HasEvent) return;
        var waiting = State.ToBeCollectedLightningThresholds;
        m_results.Opened(Context, OpenCause.Auto, hasAnimation: true,
            LiveOpsParams.Create().Add("thresholds", string.Join(',', waiting)).Add("threshold_count", waiting.Count));
    }

    public void ResultsClosed() => m_results.Closed();

    public void Started(bool migrated) => LiveOpsAnalytics.Start(Context, LiveOpsParams.Create()
        .Add("weekly_slot", State.FromWeeklyRotation ? State.WeeklyRotationSlot : -1).Add("stage_count", State.StagesSnapshot.Count)
        .Add("duration_ms", Math.Max(0, State.EndMs - State.StartMs)).Add("migrated", migrated));

    public void Joined(int completedLevel) =>
        LiveOpsAnalytics.Joined(Context, "auto", LiveOpsParams.Create().Add("completed_level", completedLevel));

    public void Progressed(string counter, int delta)
    {
        if (!State.ListTasks().Any(entry => entry.Task.Counter == counter && !week.IsTaskClaimed(entry.Task.Id))) return;
        LiveOpsAnalytics.Progress(Context, State.GetCounter(counter), delta, CurrentAttempt.Id,
            LiveOpsParams.Create().Add("counter_key", counter).Add("stage_index", week.CurrentStageIndex));
    }

    public void TaskReached(int stage, DailyTaskDefinition task) =>
        LiveOpsAnalytics.StepReached(Context, task.Id, IndexOf(stage, task), TaskStep, task.Target,
            LiveOpsParams.Create().Add("counter_key", task.Counter).Add("stage_index", stage)
                .Add("stage_locked", !week.IsStageUnlocked(stage)));

    public void TaskClaimed(int stage, DailyTaskDefinition task, string grantId, bool isAutoClaim) =>
        LiveOpsAnalytics.StepCompleted(Context, task.Id, IndexOf(stage, task), TaskStep, isAutoClaim, task.Rewards, grantId,
            LiveOpsParams.Create().Add("stage_index", stage).Add("counter_key", task.Counter)
                .Add("lightnings_total", State.Lightnings));

    public void MilestoneReached(int index, int threshold) =>
        LiveOpsAnalytics.StepReached(Context, MilestoneId(threshold), index, MilestoneStep, threshold,
            LiveOpsParams.Create().Add("lightnings", State.Lightnings));

    public void MilestonePaid(int index, LightningThresholdSnapshot milestone, string grantId) =>
        LiveOpsAnalytics.StepCompleted(Context, MilestoneId(milestone.Threshold), index, MilestoneStep, isAutoClaim: true,
            milestone.Rewards, grantId, LiveOpsParams.Create().Add("threshold", milestone.Threshold));

    public void Completed(int autoClaimed, List<DailyTaskRewards.Payout> payouts)
    {
        var (claimed, waiting) = (State.ClaimedTasks.Count, State.ToBeCollectedLightningThresholds.Count);
        LiveOpsAnalytics.Completed(Context, timeFinished: true, claimed > 0 ? "completed" : "expired", userRank: null,
            State.Lightnings, lastStep: null, rewardsGrantedHere: null, rewardPending: waiting > 0, null, LiveOpsParams.Create()
                .Add("claimed_count", claimed).Add("auto_claimed_count", autoClaimed)
                .Add("coins_at_settle", payouts.Sum(static payout => (long)payout.Coins))
                .Add("lightnings_at_settle", payouts.Sum(static payout => (long)payout.Lightnings))
                .Add("pending_thresholds", waiting));
    }

    int IndexOf(int stage, DailyTaskDefinition task) => State.StagesSnapshot[stage].Tasks.IndexOf(task);
}
