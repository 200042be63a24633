using Core.LiveOps;
using Core.LiveOps.OnePlusOneOffer;

namespace Core;

/// <summary>The screens of the one-plus-one offer.</summary>
public sealed partial class UIController
{
    public FeatureScreen OnePlusOneOfferUI { get; } = new("features/one-plus-one-offer/Screen")
    {
        ClosesWithAll = false,
        Opening = static cause => OnePlusOneOfferService.Instance.NotifyScreenOpened(cause),
    };

    public ResultsSlot OnePlusOneOfferResults { get; } = new(
        "features/one-plus-one-offer/Results", OnePlusOneOfferService.Key)
    {
        ClosesWithAll = false,
        ResultsOpened = static _ => OnePlusOneOfferService.Instance.NotifyResultsOpened(),
        ResultsClosed = static () => OnePlusOneOfferService.Instance.NotifyResultsClosed(),
    };
}
