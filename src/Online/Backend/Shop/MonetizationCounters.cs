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

    public static int Sessions => Config.Get(SessionsKey, 0);

    public static int ShopOpens => Config.Get(ShopOpenCountKey, 0);

    public static int GoldSpent => Config.Get(GoldSpentKey, 0);

    public static int LevelsWon => Config.Get(LevelsWonKey, 0);

    public static int ConsecutiveFails => Config.Get(ConsecutiveFailsKey, 0);

    public static int LastFailedLevel => Config.Get(LastFailedLevelKey, 0);

    public static void BumpSession() => Bump(SessionsKey);

    public static void BumpShopOpen() => Bump(ShopOpenCountKey);

    public static void BumpGoldSpent(int amount)
    {
        if (amount > 0) Bump(GoldSpentKey, amount);
    }

    public static void OnLevelFailed(int level)
    {
        Bump(ConsecutiveFailsKey);
        Config.Set(LastFailedLevelKey, level, ConfigFlags.Synced);
    }

    public static void OnLevelWon()
    {
        Bump(LevelsWonKey);
        Config.Set(ConsecutiveFailsKey, 0, ConfigFlags.Synced);
    }

    static void Bump(string key, long by = 1) =>
        Config.Set(key, (int)Math.Min(Config.Get(key, 0) + by, int.MaxValue), ConfigFlags.Synced);
}
