namespace Core.LiveOps.DorvoChoiceOffer;

/// <summary>Turns an armed trigger into an offer, and shows it.</summary>
public sealed class DorvoChoiceOfferAutoShowSequence : OfferAutoShowSequence<DorvoChoiceOfferService>
{
    protected override FeatureScreen Screen => Hub.DorvoChoiceOfferUI;

    protected override bool IsDue() => Feature.CanShowFromTrigger && !Feature.HasPendingReveal;

    protected override bool OnOpening() => Feature.TryStartFromTrigger();
}
