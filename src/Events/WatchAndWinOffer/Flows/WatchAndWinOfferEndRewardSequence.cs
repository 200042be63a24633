using Core.Economy;

namespace Core.LiveOps.WatchAndWinOffer;

/// <summary>Pays the bank, summed up.</summary>
public sealed class WatchAndWinOfferEndRewardSequence : EndRewardSequence<WatchAndWinOfferService>
{
    protected override ResultsSlot Results => Hub.WatchAndWinOfferResults;

    protected override FeatureScreen Screen => Hub.WatchAndWinOfferUI;

    protected override bool PausesAroundPopup => true;

    public override void CollectAllSequenceRewards() => Feature.ClaimBankedRewards(isAutoClaim: true);

    protected override bool IsDue() => Feature.HasBankedRewards && !Hub.WatchAndWinOfferUI.IsShown;

    protected override IReadOnlyList<Reward> TakeRewards() => OfferRewards.WorthShowing(Feature.GetBankedRewardsAggregated());

    protected override void OnClaim() => Feature.ClaimBankedRewards(isAutoClaim: !Results.IsShown);
}
