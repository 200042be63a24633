using Core.LiveOps;
using Core.LiveOps.ProgressOffer;

namespace Core;

/// <summary>The screens of the progress offer.</summary>
public static class ProgressOfferScreens
{
    extension(UIController hub)
    {
        public FeatureScreen ProgressOfferUI => hub.Slot(static _ => new FeatureScreen("features/progress-offer/Screen")
        {
            Opening = static cause => ProgressOfferService.Instance.NotifyScreenOpened(cause),
        });

        public ResultsSlot ProgressOfferResults => hub.Slot(
            static _ => new ResultsSlot("features/progress-offer/Results", ProgressOfferService.Key)
            {
                ClosesWithAll = false,
                AlwaysFliesToPlayButton = true,
                ResultsOpened = static _ => ProgressOfferService.Instance.NotifyResultsOpened(),
                ResultsClosed = static () => ProgressOfferService.Instance.NotifyResultsClosed(),
                SettlesWithoutPopup = true,
            });
    }
}
