using Core.UI;

namespace Core.LiveOps.PushTheTempo;

/// <summary>The spin board in the menu: time left, and a badge while the free spin or a paid one waits.</summary>
public sealed class PushTheTempoMenuButton : OfferMenuButton<PushTheTempoService>
{
    protected override ScreenSlot Opens => Hub.PushTheTempoUI;

    protected override bool HasResult =>
        Feature.HasBankedRewards && !Feature.HasPendingClaimReveal && !Hub.IsAnyPushTheTempoUIShown;

    protected override int BadgeCount =>
        Feature.HasActiveEvent ? Feature.PendingPresentationCount + (Feature.IsNextSpinFree ? 1 : 0) : 0;

    protected override void OnTapped()
    {
        if (Feature.HasActiveEvent) base.OnTapped();
        else MenuFlows.Enqueue<PushTheTempoEndRewardSequence>();
    }
}
