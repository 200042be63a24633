/*
 * Adds the journey's two screens to the UI controller as slots and tells JourneyService when they
 * open, so that the views are reported.
 */
using Core.LiveOps;
using Core.LiveOps.Journey;
using Core.UI;

namespace Core;

/// <summary>The screens of the journey.</summary>
public static class JourneyScreens
{
    extension(UIController hub)
    {
        // Refuses to close while the screen is auto-claiming.
        public FeatureScreen JourneyUI => hub.Slot(static hub => new FeatureScreen("features/journey/Screen")
        {
            Opening = cause => JourneyService.Instance.NotifyScreenOpened(cause),
            CanClose = () => !hub.JourneyUI.Get<JourneyScreen>()!.IsAutoClaiming,
        });

        public ScreenSlot JourneyMetaUnlockedUI => hub.Slot(
            static _ => new ScreenSlot("features/journey/Unlocked", ScreenLayer.Results));

        public bool IsJourneyMetaUnlockedShown => hub.JourneyMetaUnlockedUI.IsShown;

        public void ShowJourneyMetaUnlockedUI(string metaId)
        {
            var screen = hub.JourneyMetaUnlockedUI.Get<JourneyMetaUnlockedScreen>();
            // Leaves before the opening is reported, since without a screen no callback would ever
            // report the closing.
            if (screen == null) return;
            JourneyService.Instance.NotifyResultsOpened(metaId);
            screen.Show(metaId, JourneyService.Instance.NotifyResultsClosed);
        }
    }
}
