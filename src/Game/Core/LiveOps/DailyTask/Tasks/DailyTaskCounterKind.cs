/*
 * Numbers the kinds of counting; changing a number breaks stored documents, and renaming a member
 * changes the task ids that claims go by.
 */
namespace Core.LiveOps.DailyTask;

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
