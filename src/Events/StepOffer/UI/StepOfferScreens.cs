using Core.LiveOps;
using Core.LiveOps.StepOffer;

namespace Core;

/// <summary>The screens of the step offer.</summary>
public static class StepOfferScreens
{
    extension(UIController hub)
    {
        public FeatureScreen StepOfferUI => hub.Slot(static _ => new FeatureScreen("features/step-offer/Screen")
        {
            Opening = static cause => StepOfferService.Instance.NotifyScreenOpened(cause),
        });

        public ResultsSlot StepOfferResults => hub.Slot(
            static _ => new ResultsSlot("features/step-offer/Results", StepOfferService.Key)
            {
                ResultsOpened = static _ => StepOfferService.Instance.NotifyResultsOpened(),
                ResultsClosed = static () => StepOfferService.Instance.NotifyResultsClosed(),
            });
    }
}
