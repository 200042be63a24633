namespace Core.LiveOps.WelcomeOffer;

/// <summary>Introduces the offer.</summary>
public sealed class WelcomeOfferAutoShowAtStartSequence : OfferAutoShowSequence<WelcomeOfferService>
{
    protected override FeatureScreen Screen => Hub.WelcomeOfferUI;

    protected override bool IsDue() => Feature.IsUnlocked && Feature.NeedsStartIntro && !Feature.HasPendingRevealRewards;
}
