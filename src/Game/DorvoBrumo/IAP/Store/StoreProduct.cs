namespace DorvoBrumo.IAP;

/// <summary>A product as the store knows it. The store keeps one object for each id up to date.</summary>
public sealed class StoreProduct(string id, ProductType type)
{
    public string Id => id;

    public ProductType Type => type;

    public ProductMetadata? Metadata { get; set; }

    public bool IsAvailable { get; set; } = true;

    /// <summary>The id of the unfinished purchase, or of the one by which the product is owned.</summary>
    public string? TransactionId { get; set; }

    public string? Receipt { get; set; }

    public bool HasReceipt => !string.IsNullOrEmpty(Receipt);
}
