/*
 * Turns the connection state and the local purchase history into text. Apart from
 * DebugRetryStoreInit, which can start a connection attempt, the members just read.
 */
using Engine.Device;
using Engine.Loop;

namespace DorvoBrumo.IAP;

/// <summary>What the options panel shows.</summary>
public sealed partial class IAPService
{
    /// <summary>
    /// The first matching state wins, so "failed" appears when attempts were made, none is running
    /// and the service hasn't given up.
    /// </summary>
    public string DebugInitState =>
        (IsInitialized ? "initialized" : m_initGaveUp ? "gave up"
            : m_initializing ? "initializing" : m_initAttempts > 0 ? "failed" : "not started")
        + $" · attempts {m_initAttempts} · backoff retries {m_scheduledInitRetries}/{MaxScheduledInitRetries}"
        + (m_retry != null ? " · retry pending" : "");

    public string DebugHistoryOwner =>
        Preferences.GetText(HistoryOwnerKey) is { Length: > 0 } owner ? owner : "(none yet: no sync has run)";

    public string DebugLastHistorySync => m_lastHistorySync;

    /// <summary>
    /// Three records of one product become "id x3"; records without a product id are grouped under
    /// "?".
    /// </summary>
    public string DebugPurchaseHistoryProducts => ListOf(", ", PurchaseCache.GetAll()
        .CountBy(static record => record.ProductId ?? "?")
        .OrderBy(static product => product.Key, StringComparer.Ordinal)
        .Select(static product => $"{product.Key} x{product.Value}"));

    public string DebugPurchaseHistoryLatest =>
        ListOf(" | ", PurchaseCache.GetAll().OrderByDescending(static record => record.TimestampMs).Take(5).Select(Describe));

    /// <summary>
    /// Keeps the guards of TryInitialize, so it does nothing before the first attempt or during one
    /// younger than 10 seconds.
    /// </summary>
    public void DebugRetryStoreInit() => TryInitialize("admin");

    static string ListOf(string separator, IEnumerable<string> items) => string.Join(separator, items.DefaultIfEmpty("(empty)"));

    static string Describe(IapPurchaseRecord record)
    {
        var time =
            TimeZoneInfo.ConvertTime(DateTimeOffset.FromUnixTimeMilliseconds(record.TimestampMs), Time.Provider.LocalTimeZone);
        // Shows the last six characters of the transaction id, or the whole id if it is shorter.
        return $"{record.ProductId ?? "?"} …{string.Concat((record.TransactionId ?? "").TakeLast(6))} {time:dd MMM HH:mm}";
    }
}
