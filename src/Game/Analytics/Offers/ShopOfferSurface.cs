using Core.Economy;
using Core.Shop;
using Core.Shop.Data;
using DorvoBrumo.Backend;
using ZarederIdeve.Contracts.Communication.HubDtos;

namespace Core.Analytics.Offers;

/// <summary>How the shop's own offers are named in reports.</summary>
public static class ShopOfferSurface
{
    /// <summary>A special offer can be bought only once.</summary>
    public static bool IsSpecialOffer(ShopManifestEntry? entry) => !string.IsNullOrEmpty(entry?.HideAfterPurchaseKey);

    public static string? OfferIdFor(ShopManifestEntry? entry) => entry?.ProductId;

    public static string? OfferIdFor(ShopOfferDto? offer) => offer?.OfferId;

    public static string NewShowingId() => Guid.NewGuid().ToString("N");

    public static ShopStepDto? CurrentStep(ShopOfferDto? offer) => ShopModelExtensions.CurrentStep(offer);

    public static string? CurrentSku(ShopOfferDto? offer) => CurrentStep(offer)?.Sku;

    public static OfferItems ItemsOf(ShopStepDto? step)
    {
        var items = new List<(string, long)>();
        foreach (var reward in step?.Rewards ?? [])
        {
            if (reward != null && !string.IsNullOrEmpty(reward.Id) && reward.Amount > 0)
                items.Add((NameOf(reward.Id), reward.Amount));
        }

        return OfferItems.FromNamed(items);
    }

    /// <summary>The game's own name, where it knows the reward.</summary>
    static string NameOf(string rewardId) =>
        ShopProductRegistrar.TryGetResourceType(rewardId, out var type) ? ResourceNames.Of(type) : rewardId;
}

/// <summary>Analytics for the offer to remove ads, of which only one impression is open at a time.</summary>
public static class NoAdsOfferSurface
{
    public static string? CurrentInstanceId { get; set; }

    public static string EnsureInstanceId() => CurrentInstanceId ??= ShopOfferSurface.NewShowingId();
}
