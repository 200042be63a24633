/// <summary>The ranking of all players.</summary>
public static class LeaderboardFeature
{
    public static bool Enabled => Config.Get("leaderboard_enabled", false);

    public static int UnlockLevel => Math.Max(1, Config.Get("leaderboard_unlock_level", 1));

    public static bool IsLevelReached => UnlockLevel < 2 || PlayerLevel.Value >= UnlockLevel;

    public static bool IsAvailable => Enabled && IsLevelReached;
}
