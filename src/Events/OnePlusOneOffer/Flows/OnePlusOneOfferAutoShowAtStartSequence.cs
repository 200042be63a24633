namespace Core.LiveOps.OnePlusOneOffer;

/// <summary>Introduces a new show.</summary>
public sealed class OnePlusOneOfferAutoShowAtStartSequence : OfferAutoShowSequence<OnePlusOneOfferService>
{
    protected override FeatureScreen Screen => Hub.OnePlusOneOfferUI;

    protected override bool IsDue() =>
        Feature.IsUnlocked && Feature.HasActiveEvent && Feature.NeedsStartIntro && !Feature.HasPendingReveal;
}
