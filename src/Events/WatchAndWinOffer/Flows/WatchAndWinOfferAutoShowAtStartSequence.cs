namespace Core.LiveOps.WatchAndWinOffer;

/// <summary>Shows each day's ladder once.</summary>
public sealed class WatchAndWinOfferAutoShowAtStartSequence : OfferAutoShowSequence<WatchAndWinOfferService>
{
    protected override FeatureScreen Screen => Hub.WatchAndWinOfferUI;

    protected override bool IsDue() => !Feature.HasBankedRewards && Feature.NeedsAutoShow;
}
