using System.Text.Json;
using System.Text.Json.Nodes;
using DorvoBrumo.Backend;
using DorvoBrumo.Backend.Save;

namespace DorvoBrumo.IAP;

/// <summary>
/// Remembers started purchases on disk, each with its goods, so that the store's answer finds what was sold however late it comes.
/// </summary>
static class InFlightPurchases
{
    public const string InFlightKey = "iap_in_flight";

    static readonly TimeSpan s_maxAge = TimeSpan.FromDays(30);

    /// <summary>After this time a buyer counts as gone, since an account may be deleted without this device's knowledge.</summary>
    static readonly TimeSpan s_maxAbsence = TimeSpan.FromDays(365);

    static BackendShop? Shop => BackendService.Instance.Shop;

    /// <summary>In the order in which they began.</summary>
    public static List<InFlightPurchase> Load() =>
        StoredRows.Read(InFlightKey, "[IAP] Ignoring unreadable in-flight purchases: ", ReadEntry);

    public static InFlightPurchase? Find(string? guid) => Load().Find(entry => entry.Guid == guid);

    /// <summary>The purchase that waits for its buyer, by the transaction that has paid it.</summary>
    public static InFlightPurchase? FindPaid(string? transactionId) =>
        Load().Find(entry => entry.IsPaid && entry.TransactionId == transactionId);

    /// <summary>
    /// The store's answer names only the product: it belongs to the oldest purchase that still waits for one, or else to one that
    /// the store had refused.
    /// </summary>
    public static InFlightPurchase? FindOldest(string productId, string? exceptGuid = null)
    {
        var entries = Load().FindAll(entry => entry.ProductId == productId && entry.Guid != exceptGuid && !entry.IsPaid);
        return entries.Find(static entry => !entry.IsRefused) ?? entries.FirstOrDefault();
    }

    /// <summary>The offer of the server's storefront that the product is being bought for.</summary>
    public static BackendShop.Pending? LinkOf(string productId) =>
        Shop != null && Shop.TryPeekPending(productId, out var link) ? link : null;

    public static string Describe(BackendShop.Pending link) =>
        $"offer='{link.OfferId}' storefront='{link.StorefrontKey}' step={link.Step} reset='{link.ResetKey}' "
        + $"shopVersion={link.ShopVersion} tags=[{string.Join(',', link.Tags ?? [])}] usd={link.PriceUsdCents / 100f:0.00} "
        + $"purchases={link.PurchasesBefore}/{(link.MaxPurchases < 1 ? "∞" : link.MaxPurchases)} "
        + $"rewards=[{ProductCatalog.DescribeRewards(ProductCatalog.ToIapRewards(link.Rewards))}]";

    /// <summary>Earlier purchases of the product stay while the store may still answer them.</summary>
    public static void Remember(string productId, string purchaseGuid, PurchaseContext context, float priceUsd)
    {
        var entries = Load();
        entries.RemoveAll(entry => entry.Guid == purchaseGuid || (entry.ProductId == productId && entry.IsRefused));
        entries.Add(new(productId, purchaseGuid, TimeUtility.UnixSeconds, context, priceUsd)
        {
            Buyer = PlayerSaveService.OwnerId,
        });
        Save(entries);
    }

    /// <summary>The entry stays: the store may deliver the product after all.</summary>
    /// <param name="isRefused">The store has said no, rather than nothing or "later".</param>
    public static void MarkFailed(string? guid, string? reason, bool isRefused)
    {
        var entries = Load();
        if (entries.Find(entry => entry.Guid == guid) is not { } failed) return;
        failed.FailedAtUnix = TimeUtility.UnixSeconds;
        failed.FailReason = reason ?? "";
        failed.IsRefused = isRefused;
        Save(entries);
    }

    /// <summary>The entry stays until its buyer plays again.</summary>
    public static void MarkPaid(string? guid, StoreProduct product)
    {
        var entries = Load();
        if (entries.Find(entry => entry.Guid == guid) is not { } paid) return;
        (paid.TransactionId, paid.Receipt, paid.IsRefused) = (product.TransactionId ?? "", product.Receipt, false);
        Save(entries);
    }

    /// <summary>For an account whose place another one takes.</summary>
    public static void HandOver(string buyer, string heir)
    {
        var entries = Load();
        var inherited = entries.FindAll(entry => entry.Buyer == buyer);
        inherited.ForEach(entry => entry.Buyer = heir);
        if (inherited.Count > 0) Save(entries);
    }

    /// <summary>Drops the purchase and its link to the storefront.</summary>
    public static void Forget(string productId, string? guid)
    {
        if (LinkOf(productId) is { } link && (string.IsNullOrEmpty(link.PurchaseGuid) || link.PurchaseGuid == guid))
            Shop?.CancelPurchase(productId);
        var entries = Load();
        if (entries.RemoveAll(entry => entry.Guid == guid) > 0) Save(entries);
    }

    static InFlightPurchase? ReadEntry(JsonObject row)
    {
        if (row.Str("p") is not { Length: > 0 } productId || row.Str("g") is not { Length: > 0 } guid) return null;
        string? transactionId = row.Str("x");
        if (transactionId == null && StoredRows.IsOlder(row.Long("t"), s_maxAge)) return null;
        var context = new PurchaseContext
        {
            OfferType = row.Str("ot"),
            OfferInstanceId = row.Str("oi"),
            OfferId = row.Str("od"),
            PurchaseGuid = guid,
            Goods = (row["w"] as JsonObject)?.Deserialize<PurchaseGoods>(),
        };
        return new InFlightPurchase(productId, guid, row.Long("t"), context, row.Int("u") / 100f)
        {
            FailedAtUnix = row.Long("f"),
            FailReason = row.Str("r") ?? "",
            IsRefused = row.Int("no") == 1,
            Buyer = StoredRows.IsOlder(row.Long("t"), s_maxAbsence) ? "" : row.Str("b") ?? "",
            TransactionId = transactionId,
            Receipt = row.Str("c"),
        };
    }

    static void Save(List<InFlightPurchase> entries) => StoredRows.Write(InFlightKey, entries, static entry =>
    {
        var context = entry.Context;
        var row = new JsonObject
        {
            ["p"] = entry.ProductId,
            ["g"] = entry.Guid,
            ["t"] = entry.AtUnix,
            ["f"] = entry.FailedAtUnix,
            ["r"] = entry.FailReason,
            ["u"] = (int)MathF.Round(entry.PriceUsd * 100),
        };
        if (entry.IsRefused) row["no"] = 1;
        if (entry.Buyer.Length > 0) row["b"] = entry.Buyer;
        if (entry.IsPaid) (row["x"], row["c"]) = (entry.TransactionId, entry.Receipt);
        if (context.OfferType != null) row["ot"] = context.OfferType;
        if (context.OfferInstanceId != null) row["oi"] = context.OfferInstanceId;
        if (context.OfferId != null) row["od"] = context.OfferId;
        if (context.Goods != null) row["w"] = JsonSerializer.SerializeToNode(context.Goods);
        return row;
    });
}

/// <summary>A purchase that the store has been asked for, or is about to be.</summary>
sealed record InFlightPurchase(string ProductId, string Guid, long AtUnix, PurchaseContext Context, float PriceUsd)
{
    /// <summary>0 while it hasn't failed.</summary>
    public long FailedAtUnix { get; set; }

    public string FailReason { get; set; } = "";

    public bool IsRefused { get; set; }

    /// <summary>The account that has begun it; empty if that isn't known.</summary>
    public string Buyer { get; set; } = "";

    /// <summary>Set if it was paid while another account was played.</summary>
    public string? TransactionId { get; set; }

    public string? Receipt { get; set; }

    public bool IsPaid => TransactionId != null;

    public bool IsOfOtherAccount => Buyer.Length > 0 && Buyer != PlayerSaveService.OwnerId;
}
