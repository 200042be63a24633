/*
 * Declares the spin board's screens and ties the opening of the main screen, and the opening and
 * closing of the results, to notifications of PushTheTempoService.
 */
using Core.LiveOps;
using Core.LiveOps.PushTheTempo;
using Core.UI;

namespace Core;

/// <summary>The screens of the spin board.</summary>
public sealed partial class UIController
{
    /// <summary>
    /// Created on first access, which may be a mere check of IsAnyPushTheTempoUIShown.
    /// </summary>
    public FeatureScreen PushTheTempoUI => field ??= new("features/push-the-tempo/Screen")
    {
        Opening = static cause => PushTheTempoService.Instance.NotifyScreenOpened(cause),
    };

    public FeatureScreen PushTheTempoInfoUI { get; } = new("features/push-the-tempo/Info", ScreenLayer.Popups);

    public FeatureScreen PushTheTempoProbabilitiesUI { get; } =
        new("features/push-the-tempo/Odds", ScreenLayer.Popups) { ClosesWithAll = false };

    public ResultsSlot PushTheTempoResults { get; } = new("features/push-the-tempo/Results", PushTheTempoService.Key)
    {
        ClosesWithAll = false,
        ResultsOpened = static _ => PushTheTempoService.Instance.NotifyResultsOpened(),
        ResultsClosed = static () => PushTheTempoService.Instance.NotifyResultsClosed(),
        SettlesWithoutPopup = true,
    };

    /// <summary>
    /// The info popup is not asked, so it doesn't make this true on its own.
    /// </summary>
    public bool IsAnyPushTheTempoUIShown =>
        PushTheTempoUI.IsShown || PushTheTempoProbabilitiesUI.IsShown || PushTheTempoResults.IsShown;
}
