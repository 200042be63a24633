namespace Core.LiveOps.DynamicDorvoChoiceOffer;

/// <summary>Starts an offer if the sale window allows one, and shows it.</summary>
public sealed class DynamicDorvoChoiceOfferAutoShowSequence : OfferAutoShowSequence<DynamicDorvoChoiceOfferService>
{
    protected override FeatureScreen Screen => Hub.DynamicDorvoChoiceOfferUI;

    protected override bool IsPackReady => Feature.IsCurrentSkinReady;

    protected override bool IsDue() => Feature.CanShowNow && !Feature.HasPendingReveal;

    protected override bool OnOpening() => Feature.TryStartNow();
}
