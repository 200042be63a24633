using Core.LiveOps;
using Core.LiveOps.OnePlusOneOffer;

namespace Core;

/// <summary>The screens of the one-plus-one offer.</summary>
public static class OnePlusOneOfferScreens
{
    extension(UIController hub)
    {
        public FeatureScreen OnePlusOneOfferUI => hub.Slot(static _ => new FeatureScreen("features/one-plus-one-offer/Screen")
        {
            ClosesWithAll = false,
            Opening = static cause => OnePlusOneOfferService.Instance.NotifyScreenOpened(cause),
        });

        public ResultsSlot OnePlusOneOfferResults => hub.Slot(static _ => new ResultsSlot(
            "features/one-plus-one-offer/Results", OnePlusOneOfferService.Key)
        {
            ClosesWithAll = false,
            ResultsOpened = static _ => OnePlusOneOfferService.Instance.NotifyResultsOpened(),
            ResultsClosed = static () => OnePlusOneOfferService.Instance.NotifyResultsClosed(),
        });
    }
}
