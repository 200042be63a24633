using Core.LiveOps;
using Core.LiveOps.RoadRunner;
using Core.UI;

namespace Core;

/// <summary>The screens of the streak ladder.</summary>
public static class RoadRunnerScreens
{
    extension(UIController hub)
    {
        public FeatureScreen RoadRunnerUI => hub.Slot(static hub => new FeatureScreen("features/road-runner/Screen")
        {
            Opening = static cause => RoadRunnerEventController.Instance.NotifyScreenOpened(cause),
            ClosesAlso = [hub.RoadRunnerInfoUI],
        });

        public FeatureScreen RoadRunnerInfoUI => hub.Slot(
            static _ => new FeatureScreen("features/road-runner/Info", ScreenLayer.Popups));

        public FeatureScreen RoadRunnerStartPopup => hub.Slot(
            static _ => new FeatureScreen("features/road-runner/StartPopup", ScreenLayer.Popups));

        public ResultsSlot RoadRunnerResults => hub.Slot(
            static _ => new ResultsSlot("features/road-runner/Results", RoadRunnerEventController.Key)
            {
                ResultsOpened = static _ => RoadRunnerEventController.Instance.NotifyResultsOpened(),
                ResultsClosed = static () => RoadRunnerEventController.Instance.NotifyResultsClosed(),
                SettlesWithoutPopup = true,
            });
    }
}
