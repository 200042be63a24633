namespace DorvoBrumo.IAP;

/// <summary>Written before a transaction is granted, so that a second delivery of it uses the same grant id.</summary>
public sealed class IapGrantRecord
{
    public string TransactionId { get; set; } = "";

    public string? ProductId { get; set; }

    public string? PurchaseGuid { get; set; }

    public string? GrantId { get; set; }

    public string? Origin { get; set; }

    public string? OfferType { get; set; }

    public string? OfferInstanceId { get; set; }

    public string? OfferId { get; set; }

    /// <summary>The goods are in the save on disk.</summary>
    public bool Delivered { get; set; }

    public long AtMs { get; set; }
}
