/// <summary>Experiment: after a win, Continue leads straight to the next level up to a later level than usual.</summary>
public static class WellDoneFeature
{
    public static bool Enabled => Config.Get("ab_welldone_enabled", false);
}

/// <summary>The ad after a level comes before its celebration.</summary>
public static class InterstitialBeforeWellDoneFeature
{
    public static bool Enabled => Config.Get("ab_interstitial_beforewelldone_enabled", false);
}

/// <summary>An ad can double the coins of a won level.</summary>
public static class LevelSuccessX2Feature
{
    public static bool Enabled => Config.Get("level_success_x2_enabled", false);

    public static int UnlockLevel => Math.Max(1, Config.Get("level_success_x2_unlock_level", 20));
}

/// <summary>An ad can treble the coins of a won level.</summary>
public static class LevelSuccessX3Feature
{
    public static bool Enabled => Config.Get("level_success_x3_enabled", false);

    public static int UnlockLevel => Math.Max(1, Config.Get("level_success_x3_unlock_level", 34));
}
