using System.Text.Json.Serialization;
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

    /// <summary>What has to be paid. Null for a purchase that nobody has noted down.</summary>
    public PurchaseGoods? Goods { get; set; }

    /// <summary>Of the <see cref="Goods"/>, those that the card has shown.</summary>
    [JsonIgnore]
    public IReadOnlyList<IAPReward>? Rewards
    {
        get => Goods?.Shown;
        set => Goods = value == null ? null : new PurchaseGoods { Shown = [.. value] };
    }

    public bool IsRestore => Origin != PurchaseOrigin.Fresh;

    /// <summary>The round of an offer that has sold it. A record that doesn't name one may belong to any.</summary>
    public bool MayBelongTo(string round) => string.IsNullOrEmpty(OfferInstanceId) || OfferInstanceId == round;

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
