namespace DorvoBrumo.IAP;

/// <summary>Which offer a purchase belongs to, and what it sells. The store's answer carries it back.</summary>
public sealed class PurchaseContext
{
    public string? OfferType { get; set; }

    public string? OfferInstanceId { get; set; }

    public string? OfferId { get; set; }

    public string? PurchaseGuid { get; set; }

    /// <summary>As the card shows them. If it is left out, the product's seller is asked when the purchase starts.</summary>
    public PurchaseGoods? Goods { get; set; }
}
