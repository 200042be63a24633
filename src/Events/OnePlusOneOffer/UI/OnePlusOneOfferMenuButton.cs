using Core.UI;

namespace Core.LiveOps.OnePlusOneOffer;

/// <summary>The one-plus-one offer in the menu: time left, and a badge while the free pack waits.</summary>
public sealed class OnePlusOneOfferMenuButton : OfferMenuButton<OnePlusOneOfferService>
{
    protected override ScreenSlot Opens => Hub.OnePlusOneOfferUI;

    protected override bool HasResult =>
        (Feature.HasPendingReveal || Feature.IsAwaitingFreeClaim) && !Hub.OnePlusOneOfferUI.IsShown
            && !Hub.OnePlusOneOfferResults.IsShown;

    protected override int BadgeCount => Feature.CanClaimFree ? 1 : 0;

    protected override void OnTapped()
    {
        if (Feature.HasActiveEvent || !Feature.HasPendingReveal) base.OnTapped();
        else MenuFlows.Enqueue<OnePlusOneOfferEndRewardSequence>();
    }
}
