/// <summary>A present for each day.</summary>
public static class DailyRewardFeature
{
    public static bool Enabled => Config.Get("daily_reward_enabled", true);
}
