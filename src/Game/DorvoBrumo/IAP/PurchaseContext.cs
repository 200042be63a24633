namespace DorvoBrumo.IAP;

/// <summary>Which offer a purchase belongs to. The store's answer carries it back.</summary>
public sealed class PurchaseContext
{
    public string? OfferType { get; set; }

    public string? OfferInstanceId { get; set; }

    public string? OfferId { get; set; }

    public string? PurchaseGuid { get; set; }
}
