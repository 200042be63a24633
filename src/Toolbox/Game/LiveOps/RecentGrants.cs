namespace Core.LiveOps;

/// <summary>
/// The products that an offer has lately paid out, kept in its saved state. A store that delivers a purchase again is then not
/// paid twice.
/// </summary>
public sealed class RecentGrants : List<RecentGrants.Record>
{
    public const long GrantMemoryMs = TimeSpan.MillisecondsPerDay;

    const int MaxCount = 8;

    public bool WasRecentlyGranted(string? productId, long nowMs) =>
        !string.IsNullOrEmpty(productId) && Exists(record => record.ProductId == productId && nowMs - record.Ms < GrantMemoryMs);

    public bool HasReceipt(string? receiptId) => receiptId != null && Exists(record => record.ReceiptId == receiptId);

    /// <param name="receiptId">Tells two payments for the same product apart.</param>
    public void Remember(string? productId, long nowMs, string? receiptId = null)
    {
        if (string.IsNullOrEmpty(productId)) return;
        RemoveAll(record => nowMs - record.Ms >= GrantMemoryMs);
        Add(new Record(productId, nowMs, receiptId));
        if (Count > MaxCount) RemoveRange(0, Count - MaxCount);
    }

    public readonly record struct Record(string ProductId, long Ms, string? ReceiptId = null);
}
