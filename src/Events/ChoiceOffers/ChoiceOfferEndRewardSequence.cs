using Core.Economy;

namespace Core.LiveOps.ChoiceOffers;

/// <summary>Shows what a purchase has paid. The offer is cleared afterwards.</summary>
public abstract class ChoiceOfferEndRewardSequence<T, TState> : EndRewardSequence<T>
    where T : ChoiceOfferService<T, TState>
    where TState : ChoiceOfferState, new()
{
    protected override bool AreAlreadyPaid => true;

    protected override bool IsDue() => Feature.HasPendingReveal;

    protected override IReadOnlyList<Reward> PaidRewards => OfferRewards.WorthShowing(Feature.GetPendingRevealRewards());

    protected override void OnFinished() => Feature.ConsumeReveal();
}
