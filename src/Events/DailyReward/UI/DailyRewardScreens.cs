/*
 * Defines the daily reward's main screen and results slot as properties on the UI hub, and reports
 * their opening and closing to the event service.
 */
using Core.LiveOps;
using Core.LiveOps.DailyReward;

namespace Core;

/// <summary>The screens of the daily cards.</summary>
public static class DailyRewardScreens
{
    extension(UIController hub)
    {
        // The callback reads the service instance when the screen opens, not when the slot is
        // built, and passes the opening cause on.
        public FeatureScreen DailyRewardEventUI => hub.Slot(static _ => new FeatureScreen("features/daily-reward/Screen")
        {
            Opening = static cause => DailyRewardEventService.Instance.NotifyScreenOpened(cause),
            CountsEveryShow = false,
        });

        public ResultsSlot DailyRewardResults => hub.Slot(
            static _ => new ResultsSlot("features/daily-reward/Results", DailyRewardEventService.Key)
            {
                ResultsOpened = static _ => DailyRewardEventService.Instance.NotifyResultsOpened(),
                ResultsClosed = static () => DailyRewardEventService.Instance.NotifyResultsClosed(),
            });
    }
}
