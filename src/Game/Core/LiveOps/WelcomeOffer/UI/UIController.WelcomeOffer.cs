/*
 * Declares the welcome offer's screen and results popup, and passes the cause of the screen's
 * opening and the opening and closing of the results on to WelcomeOfferService.
 */
using Core.LiveOps;
using Core.LiveOps.WelcomeOffer;

namespace Core;

/// <summary>The screens of the welcome offer.</summary>
public sealed partial class UIController
{
    public FeatureScreen WelcomeOfferUI { get; } = new("features/welcome-offer/Screen")
    {
        Opening = static cause => WelcomeOfferService.Instance.NotifyScreenOpened(cause),
    };

    public ResultsSlot WelcomeOfferResults { get; } = new("features/welcome-offer/Results", WelcomeOfferService.Key)
    {
        ResultsOpened = static _ => WelcomeOfferService.Instance.NotifyResultsOpened(),
        ResultsClosed = static () => WelcomeOfferService.Instance.NotifyResultsClosed(),
    };
}
