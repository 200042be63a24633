using Core.Economy;
using Core.Lives;

namespace Core.LiveOps.DailyReward;

/// <summary>Shows what the picked cards have paid.</summary>
public sealed class DailyRewardEventEndRewardSequence : EndRewardSequence<DailyRewardEventService>
{
    protected override ResultsSlot Results => Hub.DailyRewardResults;

    protected override FeatureScreen Screen => Hub.DailyRewardEventUI;

    protected override bool AreAlreadyPaid => true;

    /// <summary>Without a life the player can't wait for the second card, since the first may have brought some.</summary>
    protected override bool IsDue() =>
        Feature.ParkPendingRevealRewards || (Feature.HasPendingRevealRewards && !LifeService.Instance.CanPlay);

    protected override IReadOnlyList<Reward> PaidRewards => Reward.Aggregate(Feature.PendingRevealRewards);

    protected override void OnClaim() => Feature.PayShownRewards();

    protected override void OnFinished() => Feature.ConsumePendingRevealRewards();
}
