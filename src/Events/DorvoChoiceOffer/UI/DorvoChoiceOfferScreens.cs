using Core.LiveOps;
using Core.LiveOps.DorvoChoiceOffer;

namespace Core;

/// <summary>The screens of the choice offer.</summary>
public static class DorvoChoiceOfferScreens
{
    extension(UIController hub)
    {
        public FeatureScreen DorvoChoiceOfferUI => hub.Slot(static _ => new FeatureScreen("features/dorvo-choice-offer/Screen")
        {
            ClosesWithAll = false,
            Opening = static cause => DorvoChoiceOfferService.Instance.NotifyScreenOpened(cause),
        });

        public ResultsSlot DorvoChoiceOfferResults => hub.Slot(static _ => new ResultsSlot(
            "features/dorvo-choice-offer/Results", DorvoChoiceOfferService.Key)
        {
            ClosesWithAll = false,
            ResultsOpened = static _ => DorvoChoiceOfferService.Instance.NotifyResultsOpened(),
            ResultsClosed = static () => DorvoChoiceOfferService.Instance.NotifyResultsClosed(),
        });
    }
}
