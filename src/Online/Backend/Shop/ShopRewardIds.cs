namespace DorvoBrumo.Backend;

/// <summary>The names that rewards have in purchase records.</summary>
public static class ShopRewardIds
{
    /// <summary>Resources that aren't listed keep their name.</summary>
    public static string FromResourceTypeName(string? typeName) => typeName switch
    {
        "Coin" => "coin",
        "BigBall" => "big_cannon",
        "InfiniteMoves" => "infinite_balls",
        "InfiniteLives" => "life_unlimited",
        "NoAds" => "no_ads",
        "TimedNoAds" => "no_ads_timed",
        "Barrage" => "plb_01",
        "BarrageUnlimited" => "plb_01_unlimited",
        "Plb02" => "plb_02",
        _ => typeName ?? "",
    };
}
