using Core.Economy;

namespace Core.LiveOps.WelcomeOffer;

/// <summary>Shows the package that was bought.</summary>
public sealed class WelcomeOfferEndRewardSequence : EndRewardSequence<WelcomeOfferService>
{
    protected override ResultsSlot Results => Hub.WelcomeOfferResults;

    protected override FeatureScreen Screen => Hub.WelcomeOfferUI;

    protected override bool AreAlreadyPaid => true;

    protected override bool IsDue() => Feature.HasPendingRevealRewards;

    protected override IReadOnlyList<Reward> PaidRewards => OfferRewards.WorthShowing(Feature.PendingRevealRewards);

    protected override void OnFinished() => Feature.ConsumePendingRevealRewards();
}
