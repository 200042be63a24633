using Core.LiveOps;
using Core.LiveOps.DorvoChoiceOffer;

namespace Core;

/// <summary>The screens of the choice offer.</summary>
public sealed partial class UIController
{
    public FeatureScreen DorvoChoiceOfferUI { get; } = new("features/dorvo-choice-offer/Screen")
    {
        ClosesWithAll = false,
        Opening = static cause => DorvoChoiceOfferService.Instance.NotifyScreenOpened(cause),
    };

    public ResultsSlot DorvoChoiceOfferResults { get; } = new(
        "features/dorvo-choice-offer/Results", DorvoChoiceOfferService.Key)
    {
        ClosesWithAll = false,
        ResultsOpened = static _ => DorvoChoiceOfferService.Instance.NotifyResultsOpened(),
        ResultsClosed = static () => DorvoChoiceOfferService.Instance.NotifyResultsClosed(),
    };
}
