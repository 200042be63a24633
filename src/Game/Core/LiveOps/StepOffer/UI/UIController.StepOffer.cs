using Core.LiveOps;
using Core.LiveOps.StepOffer;

namespace Core;

/// <summary>The screens of the step offer.</summary>
public sealed partial class UIController
{
    public FeatureScreen StepOfferUI { get; } = new("features/step-offer/Screen")
    {
        Opening = static cause => StepOfferService.Instance.NotifyScreenOpened(cause),
    };

    public ResultsSlot StepOfferResults { get; } = new("features/step-offer/Results", StepOfferService.Key)
    {
        ResultsOpened = static _ => StepOfferService.Instance.NotifyResultsOpened(),
        ResultsClosed = static () => StepOfferService.Instance.NotifyResultsClosed(),
    };
}
