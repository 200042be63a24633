using System.Text.Json;
using Core.Shop.Data;

namespace Core.Economy;

/// <summary>The names of resources in everything that is reported or saved. They are a contract and never change.</summary>
public static class ResourceNames
{
    static readonly Dictionary<GameResourceType, string> s_incomeKeys = [];
    static readonly Dictionary<GameResourceType, string> s_spendingKeys = [];
    static readonly Dictionary<GameResourceType, string> s_rewardKeys = [];

    public static string Of(GameResourceType type) => type switch
    {
        GameResourceType.Coin => "coin",
        GameResourceType.DartToken => "dart_token",
        GameResourceType.BigBall => "big_ball",
        GameResourceType.InfiniteMoves => "infinite_moves",
        GameResourceType.InfiniteLives => "lives_unlimited",
        GameResourceType.Lightning => "lightning",
        GameResourceType.NoAds => "no_ads",
        GameResourceType.Barrage => "barrage",
        GameResourceType.TimedNoAds => "no_ads_timed",
        GameResourceType.Piercing => "piercing",
        GameResourceType.FairyDust => "fairy_dust",
        GameResourceType.Life => "life",
        GameResourceType.Moves => "moves",
        GameResourceType.Plb02 => "plb_02",
        GameResourceType.BarrageUnlimited => "barrage_unlimited",
        _ => throw new ArgumentOutOfRangeException(nameof(type), type, "No analytics contract name for this resource."),
    };

    /// <summary>
    /// For reports, which must never fail: a newer save or a server can hold a resource that this build doesn't know.
    /// </summary>
    public static string ForReport(GameResourceType type) => Enum.IsDefined(type) ? Of(type) : "unknown";

    public static string IncomeKey(GameResourceType type) => KeyOf(type, "income_", s_incomeKeys);

    public static string SpendingKey(GameResourceType type) => KeyOf(type, "spending_", s_spendingKeys);

    public static string RewardKey(GameResourceType type) => KeyOf(type, "reward_", s_rewardKeys);

    /// <summary>[{"item":"coin","amount":150}], one for each type, or null when there is nothing to list.</summary>
    public static string? ItemsJson(IReadOnlyCollection<Reward>? rewards)
    {
        var items = Reward.Aggregate(rewards);
        return items.Count == 0
            ? null
            : JsonSerializer.Serialize(items.ConvertAll(static r => new ItemDto(Of(r.Type), r.Amount)));
    }

    /// <summary>The same for reports of rewarded ads, which must not fail for want of a name.</summary>
    public static string? AdRewardItemsJson(IReadOnlyCollection<Reward>? rewards)
    {
        try
        {
            return ItemsJson(rewards);
        }
        catch (Exception exception)
        {
            Log.Exception(exception);
            return null;
        }
    }

    public static string? AdRewardItemsJson(GameResourceType type, long amount) => AdRewardItemsJson([new Reward(type, amount)]);

    /// <summary>The prefix plus the resource's name, cached per type.</summary>
    internal static string KeyOf(GameResourceType type, string prefix, Dictionary<GameResourceType, string> keys)
    {
        if (!keys.TryGetValue(type, out string? key)) keys[type] = key = prefix + ForReport(type);
        return key;
    }

    /// <summary>The member names are the JSON keys.</summary>
    public sealed record ItemDto(string item, long amount);
}
