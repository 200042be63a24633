using Core.LiveOps;
using Core.LiveOps.PowerPlay;
using Core.UI;

namespace Core;

/// <summary>The screens of the race.</summary>
public sealed partial class UIController
{
    public FeatureScreen PowerPlayUI => field ??= new("features/power-play/Screen")
    {
        Opening = static cause => PowerPlayEventController.Instance.NotifyScreenOpened(cause),
        ClosesAlso = [PowerPlayInfoUI],
    };

    public FeatureScreen PowerPlayStartPopupUI { get; } = new("features/power-play/Start", ScreenLayer.Popups)
    {
        Opening = static cause => PowerPlayEventController.Instance.NotifyStartPopupOpened(cause),
    };

    public FeatureScreen PowerPlayInfoUI { get; } = new("features/power-play/Info", ScreenLayer.Popups);

    /// <summary>Shows the bonus for joining as well as the prize of a rank.</summary>
    public ResultsSlot PowerPlayResults { get; } = new("features/power-play/Results", PowerPlayEventController.Key)
    {
        ResultsOpened = static screen => PowerPlayEventController.Instance.NotifyResultsOpened(screen),
        ResultsClosed = static () => PowerPlayEventController.Instance.NotifyResultsClosed(),
        SettlesWithoutPopup = true,
    };
}
