using Core.LiveOps;
using Core.LiveOps.DailyTask;
using Core.UI;

namespace Core;

/// <summary>The screens of the daily tasks.</summary>
public static class DailyTaskScreens
{
    extension(UIController hub)
    {
        public FeatureScreen DailyTaskUI => hub.Slot(static hub => new FeatureScreen("features/daily-task/Screen")
        {
            Opening = static cause => DailyTaskService.Instance.NotifyScreenOpened(cause),
            ClosesAlso = [hub.DailyTaskTutoPopup],
        });

        public FeatureScreen DailyTaskTutoPopup => hub.Slot(
            static _ => new FeatureScreen("features/daily-task/Info", ScreenLayer.Popups)
            {
                Opening = static _ => DailyTaskService.Instance.NotifyTutorialOpened(),
                Blocks = false,
                ClosesWithAll = true,
            });

        public ResultsSlot DailyTaskResults => hub.Slot(
            static _ => new ResultsSlot("features/daily-task/Results", DailyTaskService.Key));

        public ScreenSlot DailyTaskNotificationUI => hub.Slot(
            static _ => new ScreenSlot("features/daily-task/Banner", ScreenLayer.Overlays) { Blocks = false });
    }
}
