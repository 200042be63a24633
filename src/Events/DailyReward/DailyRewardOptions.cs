using Core.LiveOps;
using Core.LiveOps.DailyReward;

namespace Core.Options;

/// <summary>Resets, ends and shortens the day of the daily cards.</summary>
sealed class DailyRewardOptions : DebugOptions
{
    [Option("Daily Reward")]
    static IEnumerable<OptionRow> DailyRewardRows() => new LiveOpsRows<DailyRewardEventService>("Daily_Reward")
    {
        Reset = static cards => cards.DebugResetEvent(),
        EndNow = static cards => cards.DebugEndEventNow(),
        Window = DailyRewardEventConfig.DebugWindow,
        HasCooldown = true,
        Settings = static () => DailyRewardEventConfig.Settings,
        Reload = DailyRewardBundle.ClearCache,
        RunningVersion = static cards => cards.ContentVersion > 0 ? cards.ContentVersion : null,
    }.Build();
}
