using System.Text.Json;
using Core.Economy;
using Core.Shop.Data;

namespace Core.Analytics.Offers;

/// <summary>What an offer contains: its one item, or "bundle", and all of them as JSON.</summary>
public readonly record struct OfferItems(string? PrimaryItem, long? PrimaryAmount, string? ItemsJson)
{
    public static OfferItems None => default;

    public static OfferItems FromRewards(IEnumerable<Reward>? rewards) =>
        FromNamed(Reward.Aggregate(rewards).ConvertAll(static reward => (ResourceNames.ForReport(reward.Type), reward.Amount)));

    public static OfferItems FromShopRewards(IEnumerable<ShopReward?>? rewards) => FromRewards(Reward.Aggregate(rewards));

    /// <summary>A product that removes ads lists that, too.</summary>
    public static OfferItems FromManifestEntry(ShopManifestEntry? entry, IEnumerable<Reward>? extra = null)
    {
        if (entry == null) return None;
        var rewards = Reward.ToRewards(entry.Rewards);
        if (entry.RemovesAds && !rewards.Exists(static reward => RewardTypes.IsAdRemoval(reward.Type)))
        {
            rewards.Add(entry.RemoveAdsMinutes > 0
                ? new Reward(GameResourceType.TimedNoAds, entry.RemoveAdsMinutes)
                : new Reward(GameResourceType.NoAds, 1));
        }

        return FromRewards(rewards.Concat(extra ?? []));
    }

    public static OfferItems Single(string item, long amount) => FromNamed([(item, amount)]);

    public static OfferItems FromNamed(IReadOnlyList<(string Name, long Amount)>? items)
    {
        if (items == null || items.Count == 0) return None;
        string json = JsonSerializer.Serialize(items.Select(static item => new ResourceNames.ItemDto(item.Name, item.Amount)));
        return items.Count == 1 ? new OfferItems(items[0].Name, items[0].Amount, json) : new OfferItems("bundle", 1, json);
    }
}
