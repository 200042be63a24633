namespace Core.LiveOps.StepOffer;

/// <summary>Introduces a new ladder.</summary>
public sealed class StepOfferAutoShowAtStartSequence : OfferAutoShowSequence<StepOfferService>
{
    protected override FeatureScreen Screen => Hub.StepOfferUI;

    protected override void ClearFinishedRound()
    {
        if (!Screen.IsShown && Feature.IsUnlocked) Feature.AcknowledgeEmptyResults();
    }

    protected override bool IsDue() => Feature.IsUnlocked && Feature.NeedsStartIntro;
}
