using Core.Shop.Data;

namespace Core.Shop;

/// <summary>Knows what the products of the shop give.</summary>
public static partial class ShopProductRegistrar
{
    /// <summary>The server's names for resources.</summary>
    static readonly Dictionary<string, GameResourceType> s_backendRewardIds = new(StringComparer.OrdinalIgnoreCase)
    {
        ["coin"] = GameResourceType.Coin,
        ["big_cannon"] = GameResourceType.BigBall,
        ["infinite_balls"] = GameResourceType.InfiniteMoves,
        ["plb_01"] = GameResourceType.Barrage,
        ["plb_02"] = GameResourceType.Plb02,
        ["magic_wand"] = GameResourceType.FairyDust,
        ["rocket"] = GameResourceType.Piercing,
        ["plb_01_unlimited"] = GameResourceType.BarrageUnlimited,
        ["life_unlimited"] = GameResourceType.InfiniteLives,
    };

    public static bool TryGetResourceType(string? rewardId, out GameResourceType type)
    {
        type = rewardId == "no_ads" ? GameResourceType.NoAds : GameResourceType.TimedNoAds;
        return rewardId is "no_ads" or "no_ads_timed" || s_backendRewardIds.TryGetValue(rewardId ?? "", out type);
    }
}
