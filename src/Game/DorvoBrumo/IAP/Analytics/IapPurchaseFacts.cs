using DorvoBrumo.Backend;
using ZarederIdeve.Contracts.Entities.IAP;

namespace DorvoBrumo.IAP;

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
