namespace DorvoBrumo.IAP;

/// <summary>
/// A product of the store with one purchase of it. <see cref="IStore.Find"/> shows the unfinished one that holds the product up, or
/// the one by which it is owned; a report shows its own, and doesn't change.
/// </summary>
public sealed class StoreProduct(string id, ProductType type)
{
    public string Id => id;

    public ProductType Type => type;

    public ProductMetadata? Metadata { get; set; }

    public bool IsAvailable { get; set; } = true;

    /// <summary>As the game has named it to the store. Null if the game hasn't asked for it.</summary>
    public string? PurchaseId { get; set; }

    /// <summary>The account that has asked for it; empty if that isn't known.</summary>
    public string Buyer { get; set; } = "";

    /// <summary>Null unless it is paid.</summary>
    public string? TransactionId { get; set; }

    public string? Receipt { get; set; }

    public bool HasReceipt => !string.IsNullOrEmpty(Receipt);
}
