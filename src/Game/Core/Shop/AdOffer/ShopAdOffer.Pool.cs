using Core.Economy;
using Engine.Maths;

namespace Core.Shop;

/// <summary>The prizes and their odds.</summary>
public static partial class ShopAdOffer
{
    /// <summary>
    /// The valid prizes. Their whole percents add up to 100: the largest remainders get what rounding down leaves over.
    /// </summary>
    public static List<PoolRow> Pool(ShopAdOfferConfigDto? config)
    {
        var valid = (config?.Rewards ?? []).Index().Where(static entry => entry.Item is { IsValid: true }).ToList();
        long total = valid.Sum(static entry => (long)entry.Item!.Weight);
        var rows = valid.ConvertAll(entry =>
            new PoolRow(
                entry.Index, Reward.From(entry.Item!.ToShopReward()), entry.Item.Weight, (int)(entry.Item.Weight * 100L / total)));
        var roundedUp = rows.OrderByDescending(row => row.Weight * 100L % total)
            .Take(100 - rows.Sum(static row => row.ChancePct)).ToList();
        return rows.ConvertAll(row => roundedUp.Contains(row) ? row with { ChancePct = row.ChancePct + 1 } : row);
    }

    public static PoolRow? PickReward(List<PoolRow> pool)
    {
        int total = int.CreateSaturating(pool.Sum(static row => (long)row.Weight));
        if (total <= 0) return null;
        long roll = Rng.Shared.Range(0, total);
        return pool.Find(row => (roll -= row.Weight) < 0);
    }

    public static (List<Reward> Rewards, List<string> Chances) GetOdds()
    {
        var pool = Pool(Config);
        return (pool.ConvertAll(static row => row.Reward), pool.ConvertAll(static row => $"{row.ChancePct}%"));
    }

    /// <param name="Index">Its place in the settings' list, invalid entries counted.</param>
    public sealed record PoolRow(int Index, Reward Reward, int Weight, int ChancePct);
}
