/*
 * Declares the video ladder's screen and results popup, and passes their opening and closing on to
 * WatchAndWinOfferService, which remembers why the screen opens and reports the results view.
 */
using Core.LiveOps;
using Core.LiveOps.WatchAndWinOffer;

namespace Core;

/// <summary>The screens of the video ladder.</summary>
public sealed partial class UIController
{
    public FeatureScreen WatchAndWinOfferUI { get; } = new("features/watch-and-win-offer/Screen")
    {
        ClosesWithAll = false,
        Opening = static cause => WatchAndWinOfferService.Instance.NotifyScreenOpening(cause),
        CountsEveryShow = false,
    };

    /// <summary>
    /// The two callbacks work as a pair: closing clears the view that opening created, so the next
    /// opening can be reported.
    /// </summary>
    public ResultsSlot WatchAndWinOfferResults { get; } = new(
        "features/watch-and-win-offer/Results", WatchAndWinOfferService.Key)
    {
        ClosesWithAll = false,
        ResultsOpened = static _ => WatchAndWinOfferService.Instance.NotifyResultsOpened(),
        ResultsClosed = static () => WatchAndWinOfferService.Instance.NotifyResultsClosed(),
        SettlesWithoutPopup = true,
        AlwaysFliesToPlayButton = true,
    };
}
