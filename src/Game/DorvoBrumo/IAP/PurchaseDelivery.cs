using ZarederIdeve.Contracts.Entities.IAP;

namespace DorvoBrumo.IAP;

/// <summary>A product that the store has delivered.</summary>
public sealed class PurchaseDelivery
{
    public string? ProductId { get; set; }

    public string? TransactionId { get; set; }

    public string? PurchaseGuid { get; set; }

    /// <summary>The id under which its rewards are paid, once.</summary>
    public string? GrantId { get; set; }

    public string? OfferType { get; set; }

    public string? OfferInstanceId { get; set; }

    public string? OfferId { get; set; }

    public PurchaseOrigin Origin { get; set; }

    /// <summary>Made up by the debug panel.</summary>
    public bool IsSimulated { get; set; }

    /// <summary>Only for a purchase from the server's storefront, and for a replay of the server's record.</summary>
    public IReadOnlyList<IAPReward>? Rewards { get; set; }

    public bool IsRestore => Origin != PurchaseOrigin.Fresh;

    /// <summary>Listed rewards are paid before the offer that sold them hears of the delivery.</summary>
    public bool ListsRewards => Rewards is { Count: > 0 };

    public static PurchaseDelivery Replay(string productId) => new() { ProductId = productId, Origin = PurchaseOrigin.Redelivery };

    /// <summary>For granting a product without the store.</summary>
    public static PurchaseDelivery Simulated(
        string? productId, string? offerType = null, string? offerInstanceId = null, string? offerId = null) => new()
        {
            ProductId = productId,
            PurchaseGuid = Guid.NewGuid().ToString("N"),
            GrantId = Guid.NewGuid().ToString("N"),
            OfferType = offerType,
            OfferInstanceId = offerInstanceId,
            OfferId = offerId,
            IsSimulated = true,
        };
}
