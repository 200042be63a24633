using Core.Shop.Data;

namespace Core.Economy;

/// <summary>An amount of one resource: the unit of every grant and every price.</summary>
public readonly record struct Reward(GameResourceType Type, long Amount)
{
    public static Reward From(ShopReward reward) => new(reward.Type, reward.Amount);

    /// <summary>Converts each entry, without merging amounts.</summary>
    public static List<Reward> ToRewards(IEnumerable<ShopReward?>? rewards)
    {
        var result = new List<Reward>();
        foreach (var reward in rewards ?? [])
        {
            if (reward != null) result.Add(From(reward));
        }

        return result;
    }

    /// <summary>One entry for each type, in the order of their first appearance. Amounts of zero or less are ignored.</summary>
    public static List<Reward> Aggregate(IEnumerable<Reward>? rewards)
    {
        var sums = new OrderedDictionary<GameResourceType, long>();
        foreach (var (type, amount) in rewards ?? [])
        {
            if (amount > 0) Add(sums, type, amount);
        }

        return ToList(sums);
    }

    /// <summary>The same for authored rewards, which may take away from each other.</summary>
    public static List<Reward> Aggregate(IEnumerable<ShopReward?>? rewards)
    {
        var sums = new OrderedDictionary<GameResourceType, long>();
        foreach (var reward in rewards ?? [])
        {
            if (reward != null && reward.Amount != 0) Add(sums, reward.Type, reward.Amount);
        }

        return ToList(sums);
    }

    /// <summary>The amount of one resource in all of them.</summary>
    public static long Total(IEnumerable<Reward> rewards, GameResourceType type)
    {
        // The menu's counter asks every second, so without what LINQ allocates.
        long total = 0;
        foreach (var reward in rewards)
        {
            if (reward.Type == type) total = Sum(total, reward.Amount);
        }

        return total;
    }

    static void Add(OrderedDictionary<GameResourceType, long> sums, GameResourceType type, long amount) =>
        sums[type] = Sum(sums.GetValueOrDefault(type), amount);

    /// <summary>A sum that doesn't fit stays at the limit; wrapped around, a gift would take everything away.</summary>
    static long Sum(long a, long b) => long.CreateSaturating((Int128)a + b);

    static List<Reward> ToList(OrderedDictionary<GameResourceType, long> sums)
    {
        var result = new List<Reward>(sums.Count);
        foreach (var (type, amount) in sums) result.Add(new Reward(type, amount));
        return result;
    }
}

/// <summary>Classifies resource types.</summary>
public static class RewardTypes
{
    public static bool IsBooster(GameResourceType type) =>
        type is GameResourceType.BigBall or GameResourceType.InfiniteMoves or GameResourceType.Barrage
            or GameResourceType.Piercing or GameResourceType.FairyDust or GameResourceType.Plb02
        || PreLevelUnlimitedApplier.IsWindow(type);

    /// <summary>
    /// Can be given anywhere. Darts and lightning only count within their own event, and moves within a level: given elsewhere, they
    /// would be shown and lost.
    /// </summary>
    public static bool IsPrize(GameResourceType type) =>
        Enum.IsDefined(type) && type is not (GameResourceType.DartToken or GameResourceType.Lightning or GameResourceType.Moves);

    public static bool IsAdRemoval(GameResourceType type) => type is GameResourceType.NoAds or GameResourceType.TimedNoAds;

    /// <summary>Counted in minutes, which begin to run when they are given.</summary>
    public static bool IsTimed(GameResourceType type) =>
        type is GameResourceType.InfiniteLives or GameResourceType.TimedNoAds || PreLevelUnlimitedApplier.IsWindow(type);
}
