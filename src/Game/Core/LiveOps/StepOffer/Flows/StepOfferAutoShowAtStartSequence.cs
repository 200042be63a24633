namespace Core.LiveOps.StepOffer;

/// <summary>Introduces a new ladder.</summary>
public sealed class StepOfferAutoShowAtStartSequence : OfferAutoShowSequence<StepOfferService>
{
    protected override FeatureScreen Screen => Hub.StepOfferUI;

    protected override bool IsDue()
    {
        if (!Feature.IsUnlocked) return false;
        Feature.AcknowledgeEmptyResults();
        return Feature.NeedsStartIntro;
    }
}
