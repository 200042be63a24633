namespace Core.LiveOps.ProgressOffer;

/// <summary>Opens a running offer by itself, unless something of an earlier one waits.</summary>
public abstract class ProgressOfferForceOpen : OfferAutoShowSequence<ProgressOfferService>
{
    protected override FeatureScreen Screen => Hub.ProgressOfferUI;

    protected static bool PassesGates() => Feature.IsUnlocked && Feature.HasActiveEvent && !Feature.HasPendingReveal;

    protected override bool OnOpening()
    {
        ProgressOfferService.MarkAutoShown();
        return true;
    }
}
