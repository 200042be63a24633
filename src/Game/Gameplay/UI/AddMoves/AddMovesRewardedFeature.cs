/// <summary>An ad earns more moves in a level that is about to be lost.</summary>
public static class AddMovesRewardedFeature
{
    public static bool Enabled => Config.Get("addmoves_rewarded_ad_enabled", false);

    /// <summary>No limit on the number of ads.</summary>
    public static bool Unlimited => Config.Get("addmoves_rewarded_unlimited_enabled", false);

    public static int UnlockLevel => Config.Get("addmoves_rewarded_unlock_level", 20);

    public static bool IsUnlockedAt(int level) => level >= UnlockLevel;
}
