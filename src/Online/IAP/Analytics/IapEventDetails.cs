using DorvoBrumo.Backend;
using ZarederIdeve.Contracts.Entities.IAP;

namespace DorvoBrumo.IAP;

/// <summary>The groups of parameters that the reports of a purchase share.</summary>
public static class IapEventDetails
{
    const int RewardSlots = 8;

    /// <summary>Where the purchase comes from, and of which product.</summary>
    public static void AddOrigin(AnalyticsEvent report, IapPurchaseFacts facts)
    {
        report.AddParameter(EventParameter.NullableString("offer_type", facts.OfferType));
        report.AddParameter(EventParameter.NullableString("offer_instance_id", facts.OfferInstanceId));
        report.AddParameter(new("purchase_origin", facts.Origin.ToContractString()));
        report.AddParameter(new("product_id", facts.ProductId));
        report.AddParameter(new("product_title", facts.ProductTitle));
        report.AddParameter(new("purchase_guid", facts.PurchaseGuid));
    }

    public static void AddStorefront(AnalyticsEvent report, IapPurchaseFacts facts)
    {
        var link = facts.Link;
        report.AddParameter(new("campaign_segment", facts.CampaignSegment));
        report.AddParameter(new("shop_storefront", link?.StorefrontKey ?? ""));
        report.AddParameter(new("shop_offer", link?.OfferId ?? ""));
        report.AddParameter(new("shop_step", link?.Step ?? -1));
        report.AddParameter(new("shop_reset_key", link?.ResetKey ?? ""));
        report.AddParameter(new("shop_version", link?.ShopVersion ?? ""));
        report.AddParameter(new("shop_tags", string.Join(',', link?.Tags ?? [])));
    }

    /// <summary>The offer's limit and the rewards; every slot is written, filled or not.</summary>
    public static void Add(AnalyticsEvent report, IapPurchaseFacts facts)
    {
        report.AddParameter(new("shop_offer_purchases", facts.Link?.PurchasesBefore ?? -1));
        report.AddParameter(new("shop_offer_max_purchases", facts.Link?.MaxPurchases ?? -1));
        report.AddParameter(new("reward_count", facts.Rewards?.Count ?? 0));
        for (int slot = 1; slot <= RewardSlots; slot++)
        {
            var reward = facts.Rewards?.ElementAtOrDefault(slot - 1);
            report.AddParameter(new($"reward_{slot:00}_id", reward?.Type ?? ""));
            report.AddParameter(new($"reward_{slot:00}_amount", reward?.Amount ?? 0));
        }
    }
}

/// <summary>The values that all analytics events of a purchase share.</summary>
/// <param name="Link">Null for a purchase outside the server's storefront.</param>
public sealed record IapPurchaseFacts(
    string ProductId, string? ProductTitle, string? PurchaseGuid, BackendShop.Pending? Link, IReadOnlyList<IAPReward>? Rewards)
{
    public string CampaignSegment { get; init; } = "";

    public string? OfferType { get; init; }

    public string? OfferInstanceId { get; init; }

    public PurchaseOrigin Origin { get; init; }
}
