namespace Core.LiveOps.WelcomeOffer;

/// <inheritdoc/>
public sealed class WelcomeOfferMenuButtonSpawner : FeatureButtonSpawner
{
    protected override bool WantsButton() => base.WantsButton() && !WelcomeOfferService.HasEverCompleted;
}
