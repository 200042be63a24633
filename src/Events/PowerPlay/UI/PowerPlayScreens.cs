using Core.LiveOps;
using Core.LiveOps.PowerPlay;
using Core.UI;

namespace Core;

/// <summary>The screens of the race.</summary>
public static class PowerPlayScreens
{
    extension(UIController hub)
    {
        public FeatureScreen PowerPlayUI => hub.Slot(static hub => new FeatureScreen("features/power-play/Screen")
        {
            Opening = static cause => PowerPlayEventController.Instance.NotifyScreenOpened(cause),
            ClosesAlso = [hub.PowerPlayInfoUI],
        });

        public FeatureScreen PowerPlayStartPopupUI => hub.Slot(
            static _ => new FeatureScreen("features/power-play/Start", ScreenLayer.Popups)
            {
                Opening = static cause => PowerPlayEventController.Instance.NotifyStartPopupOpened(cause),
            });

        public FeatureScreen PowerPlayInfoUI => hub.Slot(
            static _ => new FeatureScreen("features/power-play/Info", ScreenLayer.Popups));

        /// <summary>Shows the bonus for joining as well as the prize of a rank.</summary>
        public ResultsSlot PowerPlayResults => hub.Slot(
            static _ => new ResultsSlot("features/power-play/Results", PowerPlayEventController.Key)
            {
                ResultsOpened = static screen => PowerPlayEventController.Instance.NotifyResultsOpened(screen),
                ResultsClosed = static () => PowerPlayEventController.Instance.NotifyResultsClosed(),
                SettlesWithoutPopup = true,
            });
    }
}
