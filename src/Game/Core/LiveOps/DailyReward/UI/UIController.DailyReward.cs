using Core.LiveOps;
using Core.LiveOps.DailyReward;

namespace Core;

/// <summary>The screens of the daily cards.</summary>
public sealed partial class UIController
{
    public FeatureScreen DailyRewardEventUI { get; } = new("features/daily-reward/Screen")
    {
        Opening = static cause => DailyRewardEventService.Instance.NotifyScreenOpened(cause),
        CountsEveryShow = false,
    };

    public ResultsSlot DailyRewardResults { get; } = new("features/daily-reward/Results", DailyRewardEventService.Key)
    {
        ResultsOpened = static _ => DailyRewardEventService.Instance.NotifyResultsOpened(),
        ResultsClosed = static () => DailyRewardEventService.Instance.NotifyResultsClosed(),
    };
}
