using Core.UI;

namespace Core.LiveOps.ProgressOffer;

/// <summary>The progress offer in the menu: time left, the stages that are reached, and its discount until it is bought.</summary>
public sealed class ProgressOfferMenuButton : OfferMenuButton<ProgressOfferService>
{
    [Authored] SceneObject m_discountBadge = null!;

    protected override ScreenSlot Opens => Hub.ProgressOfferUI;

    protected override bool HasResult =>
        (Feature.HasPendingClaims || Feature.HasPendingReveal || Feature.HasUnseenEnd)
        && !Hub.ProgressOfferUI.IsShown && !Hub.ProgressOfferResults.IsShown;

    protected override int BadgeCount => Feature.GetClaimableStages().Count;

    protected override int PointsToCollect =>
        Feature.Progress - Feature.LastWinPoints < Feature.MaxProgress ? Feature.LastWinPoints : 0;

    protected override void OnRefreshed()
    {
        base.OnRefreshed();
        m_discountBadge.SetActive(Face == MenuButtonFace.Active && !Feature.Purchased);
    }

    protected override void OnTapped()
    {
        if (Feature.HasActiveEvent || Feature.HasPendingClaims || !Feature.HasPendingReveal) base.OnTapped();
        else MenuFlows.Enqueue<ProgressOfferEndRewardSequence>();
    }
}
