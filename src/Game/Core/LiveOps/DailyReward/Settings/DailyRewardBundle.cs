namespace Core.LiveOps.DailyReward;

/// <summary>The remote document of the daily cards.</summary>
public static class DailyRewardBundle
{
    public static LiveOpsDocument<DailyRewardBundleDto> Document { get; } =
        new("daily_reward_config", DailyRewardEventService.LogTag);

    public static DailyRewardBundleDto? Doc => Document.Doc;

    public static void ClearCache() => Document.ClearCache();
}
