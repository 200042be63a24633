using Core.LiveOps;
using Core.LiveOps.WatchAndWinOffer;

namespace Core;

/// <summary>The screens of the video ladder.</summary>
public static class WatchAndWinOfferScreens
{
    extension(UIController hub)
    {
        public FeatureScreen WatchAndWinOfferUI => hub.Slot(static _ => new FeatureScreen("features/watch-and-win-offer/Screen")
        {
            ClosesWithAll = false,
            Opening = static cause => WatchAndWinOfferService.Instance.NotifyScreenOpening(cause),
            CountsEveryShow = false,
        });

        public ResultsSlot WatchAndWinOfferResults => hub.Slot(static _ => new ResultsSlot(
            "features/watch-and-win-offer/Results", WatchAndWinOfferService.Key)
        {
            ClosesWithAll = false,
            ResultsOpened = static _ => WatchAndWinOfferService.Instance.NotifyResultsOpened(),
            ResultsClosed = static () => WatchAndWinOfferService.Instance.NotifyResultsClosed(),
            SettlesWithoutPopup = true,
            AlwaysFliesToPlayButton = true,
        });
    }
}
