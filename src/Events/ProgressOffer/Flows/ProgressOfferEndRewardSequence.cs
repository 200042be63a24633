using Core.Economy;

namespace Core.LiveOps.ProgressOffer;

/// <summary>Shows the stages that were paid at the offer's end.</summary>
public sealed class ProgressOfferEndRewardSequence : EndRewardSequence<ProgressOfferService>
{
    protected override ResultsSlot Results => Hub.ProgressOfferResults;

    protected override FeatureScreen Screen => Hub.ProgressOfferUI;

    protected override bool AreAlreadyPaid => true;

    public override void CollectAllSequenceRewards() => Feature.ConsumeReveal();

    protected override bool IsDue() => Feature.HasPendingReveal;

    protected override IReadOnlyList<Reward> PaidRewards => Feature.BuildPendingRevealRewards();

    protected override void OnFinished() => Feature.ConsumeReveal();
}
