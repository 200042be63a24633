using Core.Economy;
using Core.Shop.Data;

namespace Core.LiveOps.DailyTask;

/// <summary>
/// Pays and shows the milestones that were reached, if any. Those of a week that is over wait until its list was seen, and then
/// lead on to the next week.
/// </summary>
public sealed class DailyTaskRewardSequence : EndRewardSequence<DailyTaskService>
{
    protected override ResultsSlot Results => Hub.DailyTaskResults;

    protected override bool AreAlreadyPaid => true;

    protected override bool IsDue() =>
        Feature.IsResultsFlowInProgress || (Feature.HasPendingLightningRewards && !Feature.HasUnseenResults);

    protected override IReadOnlyList<Reward> TakeRewards()
    {
        Hub.DailyTaskUI.Close();
        var rewards =
            Reward.Aggregate(Feature.GetToBeCollectedLightningRewards().SelectMany(static milestone => milestone.Rewards));
        rewards.RemoveAll(static reward => reward.Type == GameResourceType.Lightning);
        if (rewards.Count > 0) Feature.NotifyResultsOpened();
        using (TimedRewards.DeferActivation()) Feature.CollectLightningRewards();
        return rewards;
    }

    protected override void OnFinished()
    {
        Feature.NotifyResultsClosed();
        if (!Feature.IsResultsFlowInProgress) return;
        Feature.StartNextEvent();
        InviteToNext<DailyTaskAutoShowAtStartSequence>();
    }
}
