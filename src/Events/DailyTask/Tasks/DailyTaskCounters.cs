namespace Core.LiveOps.DailyTask;

/// <summary>The names of what daily tasks count.</summary>
public static class DailyTaskCounters
{
    public const string ObstaclePrefix = "obstacle_demolished_", WinPrefix = "win_count_", FirstTryPrefix = "win_first_try_";
    public const string DailyLogin = "daily_login", RewardedAdWatched = "rewarded_ad_watched", PurchaseMade = "purchase_made";

    static readonly Dictionary<DailyTaskCounterKind, string> s_plainKeys = new()
    {
        [DailyTaskCounterKind.PassLevel] = "win_count",
        [DailyTaskCounterKind.UseMove] = "move_used",
        [DailyTaskCounterKind.UseBooster] = "booster_used",
        [DailyTaskCounterKind.CollectCoin] = "coin_collected",
        [DailyTaskCounterKind.CollectDartToken] = "dart_token_collected",
        [DailyTaskCounterKind.WatchRewardedAd] = RewardedAdWatched,
        [DailyTaskCounterKind.MakePurchase] = PurchaseMade,
        [DailyTaskCounterKind.BreakObstacle] = "obstacle_demolished",
        [DailyTaskCounterKind.DailyLogin] = DailyLogin,
        [DailyTaskCounterKind.PassLevelFirstTry] = "win_first_try",
        [DailyTaskCounterKind.SpendCoin] = "coin_spent",
    };

    /// <summary>Null for a kind that has a subtype.</summary>
    public static string? PlainKeyOf(DailyTaskCounterKind kind) => s_plainKeys.GetValueOrDefault(kind);

    public static bool IsPlain(string key) => s_plainKeys.ContainsValue(key);

    public static string? ObstacleDemolishedOf(string? obstacleType) => KeyOf(ObstaclePrefix, obstacleType);

    public static string? WinCountOf(string? difficulty) => KeyOf(WinPrefix, difficulty);

    public static string? WinFirstTryOf(string? difficulty) => KeyOf(FirstTryPrefix, difficulty);

    /// <summary>A counter stays at its highest value.</summary>
    public static int Sum(int count, int amount) => int.CreateSaturating((long)count + amount);

    static string? KeyOf(string prefix, string? name) => string.IsNullOrEmpty(name) ? null : prefix + name.ToLowerInvariant();
}

/// <summary>What a task counts. Documents store the number.</summary>
public enum DailyTaskCounterKind
{
    PassLevel = 0,
    PassLevelSpecial = 1,
    UseMove = 2,
    UseBooster = 3,
    CollectCoin = 4,
    CollectDartToken = 5,
    WatchRewardedAd = 6,
    MakePurchase = 7,
    BreakObstacle = 8,
    BreakObstacleSpecial = 9,
    DailyLogin = 10,
    PassLevelFirstTry = 11,
    PassLevelFirstTrySpecial = 12,
    SpendCoin = 13,
}
