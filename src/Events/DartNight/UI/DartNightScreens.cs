using Core.LiveOps;
using Core.LiveOps.DartNight;
using Core.UI;

namespace Core;

/// <summary>The screens of the darts.</summary>
public static class DartNightScreens
{
    extension(UIController hub)
    {
        public FeatureScreen DartNightUI => hub.Slot(static hub => new FeatureScreen("features/dart-night/Screen")
        {
            Opening = static cause => DartNightService.Instance.NotifyScreenOpened(cause),
            ClosesAlso = [hub.DartNightStartPopup, hub.DartNightInfoUI],
        });

        public FeatureScreen DartNightStartPopup => hub.Slot(
            static _ => new FeatureScreen("features/dart-night/Start", ScreenLayer.Popups)
            {
                Opening = static cause => DartNightService.Instance.NotifyStartPopupOpened(cause),
            });

        public FeatureScreen DartNightInfoUI => hub.Slot(
            static _ => new FeatureScreen("features/dart-night/Info", ScreenLayer.Popups));

        public ResultsSlot DartNightResults => hub.Slot(
            static _ => new ResultsSlot("features/dart-night/Results", DartNightService.Key)
            {
                ResultsOpened = static kind => DartNightService.Instance.NotifyResultsOpened(kind),
                ResultsClosed = static () => DartNightService.Instance.NotifyResultsClosed(),
            });
    }
}
