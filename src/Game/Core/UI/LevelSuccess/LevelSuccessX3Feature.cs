/// <summary>An ad can treble the coins of a won level.</summary>
public static class LevelSuccessX3Feature
{
    public static bool Enabled => Config.Get("level_success_x3_enabled", false);

    public static int UnlockLevel => Math.Max(1, Config.Get("level_success_x3_unlock_level", 34));
}
