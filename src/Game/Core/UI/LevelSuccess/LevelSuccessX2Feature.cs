/// <summary>An ad can double the coins of a won level.</summary>
public static class LevelSuccessX2Feature
{
    public static bool Enabled => Config.Get("level_success_x2_enabled", false);

    public static int UnlockLevel => Math.Max(1, Config.Get("level_success_x2_unlock_level", 20));
}
