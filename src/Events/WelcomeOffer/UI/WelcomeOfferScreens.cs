using Core.LiveOps;
using Core.LiveOps.WelcomeOffer;

namespace Core;

/// <summary>The screens of the welcome offer.</summary>
public static class WelcomeOfferScreens
{
    extension(UIController hub)
    {
        public FeatureScreen WelcomeOfferUI => hub.Slot(static _ => new FeatureScreen("features/welcome-offer/Screen")
        {
            Opening = static cause => WelcomeOfferService.Instance.NotifyScreenOpened(cause),
        });

        public ResultsSlot WelcomeOfferResults => hub.Slot(
            static _ => new ResultsSlot("features/welcome-offer/Results", WelcomeOfferService.Key)
            {
                ResultsOpened = static _ => WelcomeOfferService.Instance.NotifyResultsOpened(),
                ResultsClosed = static () => WelcomeOfferService.Instance.NotifyResultsClosed(),
            });
    }
}
