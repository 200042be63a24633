namespace DorvoBrumo.IAP;

/// <summary>A purchase that the store didn't carry out.</summary>
public sealed class PurchaseFailure
{
    public string? ProductId { get; set; }

    public string? PurchaseGuid { get; set; }

    /// <summary>The store's own reason code.</summary>
    public string? Reason { get; set; }

    public string? OfferType { get; set; }

    public string? OfferInstanceId { get; set; }

    public string? OfferId { get; set; }
}
