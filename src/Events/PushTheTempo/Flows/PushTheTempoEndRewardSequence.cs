using Core.Economy;

namespace Core.LiveOps.PushTheTempo;

/// <summary>Pays the bank, during a board as well as after it.</summary>
public sealed class PushTheTempoEndRewardSequence : EndRewardSequence<PushTheTempoService>
{
    protected override ResultsSlot Results => Hub.PushTheTempoResults;

    protected override FeatureScreen Screen => Hub.PushTheTempoUI;

    protected override bool PausesAroundPopup => true;

    public override void CollectAllSequenceRewards() => Feature.ConsumePendingClaimRewards();

    protected override bool IsDue() => Feature.IsClaimDue && !Hub.PushTheTempoUI.IsShown;

    protected override IReadOnlyList<Reward> TakeRewards()
    {
        Feature.ParkPendingClaimRewards();
        Feature.FinishEvent();
        return Feature.GetBankedRewardsAggregated();
    }

    protected override void OnClaim() => Feature.ClaimBankedRewards(isAutoClaim: false);

    protected override void OnFinished() => Feature.ConsumePendingClaimRewards();
}
