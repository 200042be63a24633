namespace Core.LiveOps.StepOffer;

/// <summary>Opens a ladder that is over for the free steps that it still owes a buyer.</summary>
public sealed class StepOfferAutoClaimSequence : AutoShowSequence<StepOfferService>, IMenuLoopUncounted
{
    protected override FeatureScreen Screen => Hub.StepOfferUI;

    protected override bool IsDue() => Feature.IsUnlocked && Feature.HasResultsToPresent;

    protected override void OnOpened() => Feature.FinishEvent();
}
