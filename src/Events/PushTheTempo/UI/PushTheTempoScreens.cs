using Core.LiveOps;
using Core.LiveOps.PushTheTempo;
using Core.UI;

namespace Core;

/// <summary>The screens of the spin board.</summary>
public static class PushTheTempoScreens
{
    extension(UIController hub)
    {
        public FeatureScreen PushTheTempoUI => hub.Slot(static _ => new FeatureScreen("features/push-the-tempo/Screen")
        {
            Opening = static cause => PushTheTempoService.Instance.NotifyScreenOpened(cause),
        });

        public FeatureScreen PushTheTempoInfoUI => hub.Slot(
            static _ => new FeatureScreen("features/push-the-tempo/Info", ScreenLayer.Popups));

        public FeatureScreen PushTheTempoProbabilitiesUI => hub.Slot(
            static _ => new FeatureScreen("features/push-the-tempo/Odds", ScreenLayer.Popups) { ClosesWithAll = false });

        public ResultsSlot PushTheTempoResults => hub.Slot(
            static _ => new ResultsSlot("features/push-the-tempo/Results", PushTheTempoService.Key)
            {
                ClosesWithAll = false,
                ResultsOpened = static _ => PushTheTempoService.Instance.NotifyResultsOpened(),
                ResultsClosed = static () => PushTheTempoService.Instance.NotifyResultsClosed(),
                SettlesWithoutPopup = true,
            });

        public bool IsAnyPushTheTempoUIShown =>
            hub.PushTheTempoUI.IsShown || hub.PushTheTempoProbabilitiesUI.IsShown || hub.PushTheTempoResults.IsShown;
    }
}
