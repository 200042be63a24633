using Core.Analytics.LiveOps;
using Core.Economy;
using Core.Shop.Data;

namespace Core.LiveOps.DailyTask;

/// <summary>Tasks and milestones. Each has a grant id, and is marked and paid in one step of the save.</summary>
public sealed partial class DailyTaskService : IResourceApplier
{
    public int Lightnings => State.Lightnings;

    /// <summary>The end of the bar; the lightning count itself can exceed it.</summary>
    public int LightningBarMax => State.HasEvent ? State.LightningBarMaxSnapshot : DailyTaskSettings.LightningBarMaxOf(NextWeek);

    public bool HasPendingLightningRewards => HasEvent && State.ToBeCollectedLightningThresholds.Count > 0;

    public int ClaimableTaskCount
    {
        get
        {
            int count = 0;
            for (int stage = 0; stage < StageCount; stage++) count += CountClaimableInStage(stage);
            return count;
        }
    }

    public bool IsTaskClaimed(string taskId) => State.ClaimedTasks.Contains(taskId);

    public bool IsTaskClaimable(DailyTaskDefinition task) =>
        IsFeatureEnabled && IsOwed(task) && IsStageUnlocked(FindStageIndex(task.Id));

    public int CountClaimableInStage(int stage)
    {
        if (!IsFeatureEnabled || !IsStageUnlocked(stage)) return 0;
        int count = 0;
        foreach (var task in Stages[stage].Tasks) count += IsOwed(task) ? 1 : 0;
        return count;
    }

    public DailyTaskRewards.Payout ClaimTask(string taskId)
    {
        var (stage, task) = AllTasks.FirstOrDefault(entry => entry.Task.Id == taskId);
        return HasEvent ? Claim(stage, task, PaymentMethod.Free) : default;
    }

    public ApplyResult Apply(GameResourceType type, long delta, EconomyTransaction transaction)
    {
        if (type != GameResourceType.Lightning || delta < 1 || !State.HasEvent) return ApplyResult.None("unregistered");
        int credit = (int)Math.Min(delta, (long)int.MaxValue - Lightnings);
        State.Lightnings += credit;
        EnqueueNewlyPassedLightningThresholds();
        Save();
        return credit == delta ? ApplyResult.Full(delta) : new ApplyResult(credit, "clamped");
    }

    public List<LightningThresholdReward> GetLightningThresholds()
    {
        var milestones = State.HasSnapshot ? State.LightningThresholdsSnapshot : DailyTaskSettings.BuildThresholds(NextWeek);
        return
        [
            .. milestones.Where(static milestone => milestone.Threshold > 0)
                .Select((milestone, ordinal) => new LightningThresholdReward
                {
                    Threshold = milestone.Threshold,
                    Icon = ResolveThresholdIcon(milestone, ordinal),
                    Rewards = [.. milestone.Rewards ?? []],
                }),
        ];
    }

    public List<LightningThresholdReward> GetToBeCollectedLightningRewards() =>
    [
        .. GetLightningThresholds().DistinctBy(static milestone => milestone.Threshold)
            .Where(milestone => State.ToBeCollectedLightningThresholds.Contains(milestone.Threshold))
            .OrderBy(static milestone => milestone.Threshold),
    ];

    public void CollectLightningRewards()
    {
        if (!HasPendingLightningRewards) return;
        foreach (int threshold in State.ToBeCollectedLightningThresholds.ToArray()) CollectMilestone(threshold);
        RaiseChanged();
    }

    static string GrantIdOf<TKey>(Dictionary<TKey, string> ids, TKey key) where TKey : notnull =>
        string.IsNullOrEmpty(ids.GetValueOrDefault(key)) ? ids[key] = GrantIds.New() : ids[key];

    static string MilestoneId(int threshold) => $"lightning_{threshold}";

    /// <summary>Done and unclaimed, whether its stage is open or not.</summary>
    bool IsOwed(DailyTaskDefinition task) => task.IsValid && GetCounter(task.Counter) >= task.Target && !IsTaskClaimed(task.Id);

    DailyTaskRewards.Payout Claim(int stage, DailyTaskDefinition task, PaymentMethod payment)
    {
        if (!IsOwed(task) || !IsStageUnlocked(stage)) return default;
        string grantId = GrantIdOf(State.TaskGrantIds, task.Id);
        DailyTaskRewards.Payout payout;
        using (GlobalSave.BeginStep())
        {
            State.ClaimedTasks.Add(task.Id);
            Save();
            payout = DailyTaskRewards.Grant(task.Rewards, Transaction(payment, task.Id, grantId), creditLightning: true);
        }

        LiveOpsAnalytics.StepCompleted(Context, task.Id, Stages[stage].Tasks.IndexOf(task), "step", payment == PaymentMethod.Auto,
            task.Rewards, grantId,
            LiveOpsParams.Create().Add("stage_index", stage).Add("counter_key", task.Counter)
                .Add("lightnings_total", Lightnings));
        RaiseChanged();
        return payout;
    }

    void EnqueueNewlyPassedLightningThresholds()
    {
        foreach (var (index, (threshold, _, _)) in State.LightningThresholdsSnapshot.Index())
        {
            if (threshold < 1 || threshold > Lightnings || State.CollectedLightningThresholds.Contains(threshold)) continue;
            if (State.ToBeCollectedLightningThresholds.Contains(threshold)) continue;
            State.ToBeCollectedLightningThresholds.Add(threshold);
            GrantIdOf(State.ThresholdGrantIds, threshold);
            LiveOpsAnalytics.StepReached(Context, MilestoneId(threshold), index, "threshold", threshold,
                LiveOpsParams.Create().Add("lightnings", Lightnings));
        }
    }

    void CollectMilestone(int threshold)
    {
        int index = State.LightningThresholdsSnapshot.FindIndex(milestone => milestone.Threshold == threshold);
        string grantId = GrantIdOf(State.ThresholdGrantIds, threshold);
        using var step = GlobalSave.BeginStep();
        if (!State.CollectedLightningThresholds.Contains(threshold)) State.CollectedLightningThresholds.Add(threshold);
        State.ToBeCollectedLightningThresholds.Remove(threshold);
        Save();
        if (index < 0) return;

        var rewards = State.LightningThresholdsSnapshot[index].Rewards;
        DailyTaskRewards.Grant(rewards, Transaction(PaymentMethod.Auto, MilestoneId(threshold), grantId), creditLightning: false);
        LiveOpsAnalytics.StepCompleted(Context, MilestoneId(threshold), index, "threshold", isAutoClaim: true, rewards, grantId,
            LiveOpsParams.Create().Add("threshold", threshold));
    }

    EconomyTransaction Transaction(PaymentMethod payment, string sourceId, string grantId) =>
        EconomyTransaction.For(EconomySources.Event(FeatureKey), payment).WithSourceId(sourceId).WithLiveOps(FeatureKey, EventId)
            .WithGrant(grantId).WithAnnouncement(AnnouncementSource.None);
}
