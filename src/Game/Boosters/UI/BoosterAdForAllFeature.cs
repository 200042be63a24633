/*
 * Decides from two config flags, both off by default, which boosters an ad may refill.
 */
using Core.Boosters;
using Core.Shop.Data;

/// <summary>Which boosters an ad can refill.</summary>
public static class BoosterAdForAllFeature
{
    public static bool Enabled => Config.Get("ab_boosterad_forall_enabled", false);

    public static bool AdAllowedFor(Booster? booster)
    {
        if (booster == null || booster.IsPreLevel) return false;
        if (Enabled) return true;
        // The narrower flag swaps the Big Ball for these two; it doesn't add to it.
        return BoosterAdFairyDustRocketFeature.Enabled
            ? booster.ResourceType is GameResourceType.Piercing or GameResourceType.FairyDust
            : booster.ResourceType == GameResourceType.BigBall;
    }
}
