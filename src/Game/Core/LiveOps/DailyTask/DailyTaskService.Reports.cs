using Core.Analytics;
using Core.Analytics.LiveOps;

namespace Core.LiveOps.DailyTask;

/// <summary>The analytics events of a week and its screens.</summary>
public sealed partial class DailyTaskService
{
    readonly LiveOpsViewReport m_results = new("results");

    LiveOpsViewReport? m_screen;
    string? m_nextOpenReason;

    LiveOpsContext Context => new(FeatureKey, EventId,
        Variant: LiveOpsVariants.DailyTask(State.FromWeeklyRotation, State.WeeklyRotationSlot, State.ConfigVersion));

    public void SetNextOpenReason(string reason) => m_nextOpenReason = reason;

    public void NotifyScreenOpened(OpenCause cause)
    {
        (string? reason, m_nextOpenReason) = (m_nextOpenReason, null);
        if (!State.HasEvent) return;
        m_screen = new LiveOpsViewReport(NeedsStartIntro ? "intro" : HasUnseenResults ? "results" : "main");
        m_screen.Opened(Context, cause, hasAnimation: PendingUnlockAnimationStage >= 0, LiveOpsParams.Create()
            .Add("stage_index", CurrentStageIndex).Add("claimable_count", ClaimableTaskCount).Add("lightnings", Lightnings)
            .Add("login_days", GetCounter(DailyTaskCounters.DailyLogin)).Add("reason", reason));
    }

    public void NotifyScreenClosed(bool animationFinished) => m_screen?.Closed(animationFinished);

    public void NotifyTutorialOpened()
    {
        if (State.HasEvent)
            LiveOpsAnalytics.PopupOpen(Context, "intro", LiveOpsAnalytics.Method(OpenCause.Manual), hasAnimation: false,
                isTutorial: true);
    }

    /// <summary>Call it while the milestones are still to be paid.</summary>
    public void NotifyResultsOpened()
    {
        if (!State.HasEvent) return;
        var waiting = State.ToBeCollectedLightningThresholds;
        m_results.Opened(Context, OpenCause.Auto, hasAnimation: true,
            LiveOpsParams.Create().Add("thresholds", string.Join(',', waiting)).Add("threshold_count", waiting.Count));
    }

    public void NotifyResultsClosed() => m_results.Closed();

    void ReportStart(bool migrated) => LiveOpsAnalytics.Start(Context, LiveOpsParams.Create()
        .Add("weekly_slot", State.FromWeeklyRotation ? State.WeeklyRotationSlot : -1).Add("stage_count", StageCount)
        .Add("duration_ms", Math.Max(0, EndMs - StartMs)).Add("migrated", migrated));

    void ReportProgress(string counter, int delta)
    {
        if (!AllTasks.Any(entry => entry.Task.Counter == counter && !IsTaskClaimed(entry.Task.Id))) return;
        LiveOpsAnalytics.Progress(Context, GetCounter(counter), delta, CurrentAttempt.Id,
            LiveOpsParams.Create().Add("counter_key", counter).Add("stage_index", CurrentStageIndex));
    }

    void ReportReached(int stage, DailyTaskDefinition task) =>
        LiveOpsAnalytics.StepReached(Context, task.Id, Stages[stage].Tasks.IndexOf(task), "step", task.Target,
            LiveOpsParams.Create().Add("counter_key", task.Counter).Add("stage_index", stage)
                .Add("stage_locked", !IsStageUnlocked(stage)));

    void ReportCompleted(int autoClaimed, List<DailyTaskRewards.Payout> payouts)
    {
        var (claimed, waiting) = (State.ClaimedTasks.Count, State.ToBeCollectedLightningThresholds.Count);
        LiveOpsAnalytics.Completed(Context, timeFinished: true, claimed > 0 ? "completed" : "expired", userRank: null, Lightnings,
            lastStep: null, rewardsGrantedHere: null, rewardPending: waiting > 0, null, LiveOpsParams.Create()
                .Add("claimed_count", claimed).Add("auto_claimed_count", autoClaimed)
                .Add("coins_at_settle", payouts.Sum(static payout => (long)payout.Coins))
                .Add("lightnings_at_settle", payouts.Sum(static payout => (long)payout.Lightnings))
                .Add("pending_thresholds", waiting));
    }
}
