using Core.Texts;
using Core.UI;

namespace Core.LiveOps.WatchAndWinOffer;

/// <summary>The video ladder in the menu: its unlock level, the time left to watch, or rewards that wait in the bank.</summary>
public sealed class WatchAndWinOfferMenuButton : LiveOpsMenuButton<WatchAndWinOfferService>
{
    protected override ScreenSlot Opens => Hub.WatchAndWinOfferUI;

    protected override bool HasResult =>
        Feature.HasBankedRewards && UIController.Instance != null && !Hub.WatchAndWinOfferUI.IsShown
            && !Hub.WatchAndWinOfferResults.IsShown;

    protected override string LockedWarning =>
        Loc.Get("step_offer.unlocks_at", ("name", Loc.Get("title.WatchAndWinOffer")), ("number", Feature.UnlockLevel));

    public override void OnDisable()
    {
        base.OnDisable();
        Feature.ReportMenuFace(visible: false);
    }

    protected override MenuButtonFace ChooseFace()
    {
        if (!Feature.IsUnlocked) return Feature.IsScheduleWindowOpen ? base.ChooseFace() : MenuButtonFace.Hidden;
        return Feature.ShouldShowMenuIcon ? MenuButtonFace.Active : HasResult ? MenuButtonFace.Result : MenuButtonFace.Hidden;
    }

    protected override void OnRefreshed() => Feature.ReportMenuFace(Face == MenuButtonFace.Active);

    protected override void OnTapped()
    {
        if (Feature.ShouldShowMenuIcon) base.OnTapped();
        else MenuFlows.Enqueue<WatchAndWinOfferEndRewardSequence>();
    }
}
