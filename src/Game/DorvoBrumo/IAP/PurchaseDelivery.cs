namespace DorvoBrumo.IAP;

/// <summary>A product that the store has delivered.</summary>
public sealed class PurchaseDelivery
{
    public string? ProductId { get; set; }

    public string? TransactionId { get; set; }

    public string? PurchaseGuid { get; set; }

    /// <summary>Under which its rewards are paid, once.</summary>
    public string? GrantId { get; set; }

    public string? OfferType { get; set; }

    public string? OfferInstanceId { get; set; }

    public string? OfferId { get; set; }

    public PurchaseOrigin Origin { get; set; }

    /// <summary>Made up by the debug panel.</summary>
    public bool IsSimulated { get; set; }

    public bool IsRestore => Origin != PurchaseOrigin.Fresh;
}
