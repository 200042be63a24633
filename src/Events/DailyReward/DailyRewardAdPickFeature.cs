/// <summary>An ad earns one more card of the daily reward.</summary>
public static class DailyRewardAdPickFeature
{
    public static bool Enabled => Config.Get("ab_dailyreward_adpick_enabled", false);

    /// <summary>A purchase doesn't end it.</summary>
    public static bool IsForBuyers => Config.Get("daily_reward_adpick_for_buyers", false);
}
