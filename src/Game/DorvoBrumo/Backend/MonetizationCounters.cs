/*
 * Keeps counts of gold spent, wins, fails, sessions and shop visits in Config, written with
 * ConfigFlags.Synced. No copy is held in memory: an update reads the stored count, 0 if there is
 * none, and writes the new one.
 */
namespace DorvoBrumo.Backend;

/// <summary>What the player has done so far, for the conditions of offers.</summary>
public static class MonetizationCounters
{
    const string GoldSpentKey = "mon_gold_spent";
    const string ConsecutiveFailsKey = "mon_consecutive_fails";
    const string LevelsWonKey = "mon_levels_won";
    const string ShopOpenCountKey = "mon_shop_open_count";
    const string SessionsKey = "mon_sessions";
    const string LastFailedLevelKey = "mon_last_failed_level";

    public static int GoldSpent => Config.Get(GoldSpentKey, 0);

    public static void BumpGoldSpent(int amount)
    {
        // Adds in long and caps, as an int sum would wrap to a negative: 2147483600 + 100 is
        // stored as 2147483647. Zero and negative amounts are ignored.
        if (amount > 0) Config.Set(GoldSpentKey, (int)Math.Min((long)GoldSpent + amount, int.MaxValue), ConfigFlags.Synced);
    }

    public static void OnLevelFailed(int level)
    {
        Config.Set(ConsecutiveFailsKey, Config.Get(ConsecutiveFailsKey, 0) + 1, ConfigFlags.Synced);
        Config.Set(LastFailedLevelKey, level, ConfigFlags.Synced);
    }

    public static void OnLevelWon()
    {
        Config.Set(LevelsWonKey, Config.Get(LevelsWonKey, 0) + 1, ConfigFlags.Synced);
        // Ends the run of fails; the last failed level stays stored.
        Config.Set(ConsecutiveFailsKey, 0, ConfigFlags.Synced);
    }

    public static void BumpSession() => Config.Set(SessionsKey, Config.Get(SessionsKey, 0) + 1, ConfigFlags.Synced);

    public static void BumpShopOpen() => Config.Set(ShopOpenCountKey, Config.Get(ShopOpenCountKey, 0) + 1, ConfigFlags.Synced);
}
