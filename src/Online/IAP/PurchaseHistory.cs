using DorvoBrumo.Backend;
using Engine.Device;
using Engine.Loop;
using ZarederIdeve.Contracts.Entities.IAP;

namespace DorvoBrumo.IAP;

/// <summary>What the player has bought. It is known without the store, and follows the account's records on the server.</summary>
public sealed class PurchaseHistory
{
    public const string PurchasesCollection = "iap_purchases";

    /// <summary>In the preferences: the player whose purchases the history holds.</summary>
    public const string HistoryOwnerKey = "iap_history_player_id";

    const int MaxPurchasesInMemory = 200;

    readonly HashSet<string> m_purchasedProductIds = [];

    /// <summary>The newest purchases, oldest first.</summary>
    readonly List<Dictionary<string, object>> m_purchaseDicts = [];

    public int PurchaseCount { get; private set; }

    /// <summary>The player counts as a payer.</summary>
    public bool HasEverPurchased => PurchaseCount > 0;

    public string DebugHistoryOwner =>
        Preferences.GetText(HistoryOwnerKey) is { Length: > 0 } owner ? owner : "(none yet: no sync has run)";

    /// <summary>When the server's records were last compared, and what that has changed.</summary>
    public string DebugLastHistorySync { get; private set; } = "none this session";

    public string DebugPurchaseHistoryProducts => ListOf(", ", PurchaseCache.GetAll()
        .CountBy(static record => record.ProductId ?? "?")
        .OrderBy(static product => product.Key, StringComparer.Ordinal)
        .Select(static product => $"{product.Key} x{product.Value}"));

    public string DebugPurchaseHistoryLatest =>
        ListOf(" | ", PurchaseCache.GetAll().OrderByDescending(static record => record.TimestampMs).Take(5).Select(Describe));

    LocalCache<IapPurchaseRecord> PurchaseCache => field ??= new(PurchasesCollection);

    public bool HasPurchased(string? productId) => productId != null && m_purchasedProductIds.Contains(productId);

    internal bool HasTransaction(string? transactionId) =>
        !string.IsNullOrEmpty(transactionId) && PurchaseCache.Exists(transactionId);

    /// <summary>For the ads' scripts.</summary>
    public Dictionary<string, object> BuildIapSnapshot() =>
        new() { ["count"] = PurchaseCount, ["purchases"] = m_purchaseDicts.ToArray() };

    internal void Load()
    {
        m_purchaseDicts.Clear();
        m_purchasedProductIds.Clear();
        PurchaseCount = 0;
        try
        {
            foreach (var record in PurchaseCache.GetAll().OrderBy(static record => record.TimestampMs)) Remember(record);
        }
        catch (Exception exception) { Log.Exception(exception); }
    }

    internal void Add(StoreProduct product)
    {
        var record = new IapPurchaseRecord
        {
            ProductId = product.Id,
            Title = product.Metadata?.Title,
            Price = (double)(product.Metadata?.Price ?? 0),
            Currency = product.Metadata?.CurrencyCode,
            TransactionId = product.TransactionId,
            TimestampMs = TimeUtility.UnixMilliseconds,
        };
        Remember(record);
        string id = string.IsNullOrEmpty(record.TransactionId) ? Guid.NewGuid().ToString("N") : record.TransactionId;
        Log.Guard(() => PurchaseCache.CreateOrUpdate(id, record));
    }

    internal void Sync(List<IAPRecord> records)
    {
        string time = $"{Time.LocalNow:HH:mm:ss}";
        string? player = BackendService.Instance.IsPlayerReady ? BackendService.Instance.Player!.Id : null;
        try
        {
            DebugLastHistorySync = $"{time} {(string.IsNullOrEmpty(player) ? "skipped: player not ready" : Merge(records, player))}";
        }
        catch (Exception exception) { Log.Exception(exception); }
    }

    static IapPurchaseRecord ToPurchaseRecord(IAPRecord record) => new()
    {
        ProductId = record.ProductId,
        Title = record.ProductTitle,
        Price = record.LocalizedPrice,
        Currency = record.ISOCurrencyCode,
        TransactionId = record.TransactionId,
        TimestampMs = new DateTimeOffset(DateTime.SpecifyKind(record.PurchaseDateUtc, DateTimeKind.Utc)).ToUnixTimeMilliseconds(),
    };

    static string ListOf(string separator, IEnumerable<string> items) => string.Join(separator, items.DefaultIfEmpty("(empty)"));

    static string Describe(IapPurchaseRecord record)
    {
        var time =
            TimeZoneInfo.ConvertTime(DateTimeOffset.FromUnixTimeMilliseconds(record.TimestampMs), Time.Provider.LocalTimeZone);
        return $"{record.ProductId ?? "?"} …{string.Concat((record.TransactionId ?? "").TakeLast(6))} {time:dd MMM HH:mm}";
    }

    void Remember(IapPurchaseRecord record)
    {
        PurchaseCount++;
        if (!string.IsNullOrEmpty(record.ProductId)) m_purchasedProductIds.Add(record.ProductId);
        m_purchaseDicts.Add(record.ToDict());
        if (m_purchaseDicts.Count > MaxPurchasesInMemory) m_purchaseDicts.RemoveAt(0);
    }

    /// <returns>A summary of what has changed.</returns>
    string Merge(List<IAPRecord> records, string player)
    {
        var server = new Dictionary<string, IAPRecord>();
        foreach (var record in records.Where(static record => !string.IsNullOrEmpty(record?.TransactionId)))
            server[record.TransactionId!] = record;

        string owner = Preferences.GetText(HistoryOwnerKey);
        bool isSameOwner = owner.Length == 0 || owner == player;
        var (removed, keptPending) = isSameOwner ? ([], 0) : RemoveOtherAccountsPurchases(server, player);
        var added = server.Values.Where(record => !HasTransaction(record.TransactionId)).ToList();
        foreach (var record in added) PurchaseCache.CreateOrUpdate(record.TransactionId, ToPurchaseRecord(record));
        if (owner != player)
        {
            Preferences.SetText(HistoryOwnerKey, player);
            Preferences.Save();
        }

        if (removed.Count + added.Count > 0)
        {
            Load();
            Log.Message(
                $"[IAP] Purchase history synced with the account's records "
                + $"({(isSameOwner ? "merged" : "account changed, replaced")}): "
                + $"+{added.Count} -{removed.Count} -> {PurchaseCount} purchase(s).");
        }

        return $"{(isSameOwner ? "merged" : "ACCOUNT CHANGED, replaced")} · owner {(owner.Length > 0 ? owner : "(none)")} "
            + $"-> {player}"
            + $" · server {server.Count} · +{added.Count} [{string.Join(", ", added.Select(static record => record.ProductId ?? "?"))}]"
            + $" -{removed.Count} [{string.Join(", ", removed)}] · kept pending {keptPending} · now {PurchaseCount}";
    }

    (List<string> ProductIds, int KeptPending) RemoveOtherAccountsPurchases(Dictionary<string, IAPRecord> server, string player)
    {
        var uploading = PurchaseUploads.PendingTransactions(player);
        var unknown = PurchaseCache.GetAll().Where(record => !server.ContainsKey(record.TransactionId ?? "")).ToList();
        var foreign = unknown.FindAll(IsForeign);
        PurchaseCache.DeleteWhere(IsForeign);
        return (foreign.ConvertAll(static record => record.ProductId ?? "?"), unknown.Count - foreign.Count);

        bool IsForeign(IapPurchaseRecord record) =>
            record.TransactionId is not { Length: > 0 } id || (!server.ContainsKey(id) && !uploading.Contains(id));
    }
}
