using Core.LiveOps;
using Core.LiveOps.ProgressOffer;

namespace Core;

/// <summary>The screens of the progress offer.</summary>
public sealed partial class UIController
{
    public FeatureScreen ProgressOfferUI { get; } = new("features/progress-offer/Screen")
    {
        Opening = static cause => ProgressOfferService.Instance.NotifyScreenOpened(cause),
    };

    public ResultsSlot ProgressOfferResults { get; } = new("features/progress-offer/Results", ProgressOfferService.Key)
    {
        ClosesWithAll = false,
        AlwaysFliesToPlayButton = true,
        ResultsOpened = static _ => ProgressOfferService.Instance.NotifyResultsOpened(),
        ResultsClosed = static () => ProgressOfferService.Instance.NotifyResultsClosed(),
        SettlesWithoutPopup = true,
    };
}
