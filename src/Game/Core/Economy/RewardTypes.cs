/*
 * Answers what kind a resource is from fixed lists plus the applier's window table, so a new
 * window is classified without a change here. Kinds overlap: BarrageUnlimited is both a booster
 * and timed, TimedNoAds both timed and ad removal.
 */
using Core.Shop.Data;

namespace Core.Economy;

/// <summary>Classifies resource types.</summary>
public static class RewardTypes
{
    public static bool IsBooster(GameResourceType type) =>
        type is GameResourceType.BigBall or GameResourceType.InfiniteMoves or GameResourceType.Barrage
            or GameResourceType.Piercing or GameResourceType.FairyDust or GameResourceType.Plb02
        || PreLevelUnlimitedApplier.IsWindow(type);

    public static bool IsAdRemoval(GameResourceType type) => type is GameResourceType.NoAds or GameResourceType.TimedNoAds;

    /// <summary>Counted in minutes, which begin to run when they are given.</summary>
    public static bool IsTimed(GameResourceType type) =>
        type is GameResourceType.InfiniteLives or GameResourceType.TimedNoAds || PreLevelUnlimitedApplier.IsWindow(type);
}
