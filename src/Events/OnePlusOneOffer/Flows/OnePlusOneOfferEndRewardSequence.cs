using Core.Economy;

namespace Core.LiveOps.OnePlusOneOffer;

/// <summary>Shows the packs that have been paid.</summary>
public sealed class OnePlusOneOfferEndRewardSequence : EndRewardSequence<OnePlusOneOfferService>
{
    OnePlusOneOfferReveal m_shown;

    protected override ResultsSlot Results => Hub.OnePlusOneOfferResults;

    protected override FeatureScreen Screen => Hub.OnePlusOneOfferUI;

    protected override bool AreAlreadyPaid => true;

    protected override bool IsDue() => Feature.HasPendingReveal;

    protected override IReadOnlyList<Reward> PaidRewards =>
        OfferRewards.WorthShowing(Feature.GetPendingRevealRewards(Feature.PendingRevealFlags));

    protected override IReadOnlyList<Reward> TakeRewards()
    {
        m_shown = Feature.PendingRevealFlags;
        return PaidRewards;
    }

    protected override void OnFinished() => Feature.ConsumeReveal(m_shown);
}
