namespace DorvoBrumo.IAP;

/// <summary>One purchase in the device's history.</summary>
public sealed class IapPurchaseRecord
{
    public string? ProductId { get; set; }

    public string? Title { get; set; }

    public double Price { get; set; }

    public string? Currency { get; set; }

    public string? TransactionId { get; set; }

    public long TimestampMs { get; set; }

    /// <summary>As the ad scripts see it.</summary>
    public Dictionary<string, object> ToDict() => new()
    {
        ["productId"] = ProductId ?? "",
        ["title"] = Title ?? "",
        ["price"] = Price,
        ["currency"] = Currency ?? "",
        ["transactionId"] = TransactionId ?? "",
        ["timestampMs"] = (double)TimestampMs,
    };
}
