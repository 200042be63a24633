using System.Text.Json.Nodes;
using DorvoBrumo.Backend;

namespace DorvoBrumo.IAP;

/// <summary>Remembers started purchases on disk, so that a delivery after a restart still finds the offer that sold it.</summary>
static class InFlightPurchases
{
    public const string InFlightKey = "iap_in_flight";

    static readonly TimeSpan s_maxAge = TimeSpan.FromDays(30);

    static BackendShop? Shop => BackendService.Instance.Shop;

    public static List<InFlightPurchase> Load() =>
        StoredRows.Read(InFlightKey, "[IAP] Ignoring unreadable in-flight purchases: ", ReadEntry);

    public static InFlightPurchase? Find(string productId, bool includeFailed) =>
        Load().Find(entry => entry.ProductId == productId && (includeFailed || entry.FailedAtUnix == 0));

    /// <summary>The offer of the server's storefront that the product is being bought for.</summary>
    public static BackendShop.Pending? LinkOf(string productId) =>
        Shop != null && Shop.TryPeekPending(productId, out var link) ? link : null;

    public static string Describe(BackendShop.Pending link) =>
        $"offer='{link.OfferId}' storefront='{link.StorefrontKey}' step={link.Step} reset='{link.ResetKey}' "
        + $"shopVersion={link.ShopVersion} tags=[{string.Join(',', link.Tags ?? [])}] usd={link.PriceUsdCents / 100f:0.00} "
        + $"purchases={link.PurchasesBefore}/{(link.MaxPurchases < 1 ? "∞" : link.MaxPurchases)} "
        + $"rewards=[{ProductCatalog.DescribeRewards(ProductCatalog.ToIapRewards(link.Rewards))}]";

    public static void Remember(string productId, string purchaseGuid, PurchaseContext? context)
    {
        var entries = Load();
        entries.RemoveAll(entry => entry.ProductId == productId);
        entries.Add(
            new(productId, purchaseGuid, TimeUtility.UnixSeconds, context?.OfferType, context?.OfferInstanceId, context?.OfferId));
        Save(entries);
    }

    /// <summary>The entry stays: the store may deliver the product after all.</summary>
    public static void MarkFailed(string productId, string? reason)
    {
        var entries = Load();
        if (entries.Find(entry => entry.ProductId == productId) is not { } failed) return;
        (failed.FailedAtUnix, failed.FailReason) = (TimeUtility.UnixSeconds, reason ?? "");
        Save(entries);
    }

    /// <summary>Drops the product's entry and its link to the storefront.</summary>
    public static void Forget(string productId)
    {
        Shop?.CancelPurchase(productId);
        var entries = Load();
        if (entries.RemoveAll(entry => entry.ProductId == productId) > 0) Save(entries);
    }

    static InFlightPurchase? ReadEntry(JsonObject row)
    {
        if (row.Str("p") is not { Length: > 0 } productId || row.Str("g") is not { Length: > 0 } guid) return null;
        if (StoredRows.IsOlder(row.Long("t"), s_maxAge)) return null;
        return new InFlightPurchase(productId, guid, row.Long("t"), row.Str("ot"), row.Str("oi"), row.Str("od"))
        {
            FailedAtUnix = row.Long("f"),
            FailReason = row.Str("r") ?? "",
        };
    }

    static void Save(List<InFlightPurchase> entries) => StoredRows.Write(InFlightKey, entries, static entry =>
    {
        var row = new JsonObject
        {
            ["p"] = entry.ProductId,
            ["g"] = entry.Guid,
            ["t"] = entry.AtUnix,
            ["f"] = entry.FailedAtUnix,
            ["r"] = entry.FailReason,
        };
        if (entry.OfferType != null) row["ot"] = entry.OfferType;
        if (entry.OfferInstanceId != null) row["oi"] = entry.OfferInstanceId;
        if (entry.OfferId != null) row["od"] = entry.OfferId;
        return row;
    });
}

sealed record InFlightPurchase(
    string ProductId, string Guid, long AtUnix, string? OfferType, string? OfferInstanceId, string? OfferId)
{
    /// <summary>0 while it hasn't failed.</summary>
    public long FailedAtUnix { get; set; }

    public string FailReason { get; set; } = "";

    /// <summary>Null if no offer of the game had sold it.</summary>
    public PurchaseContext? Context => (OfferType ?? OfferInstanceId ?? OfferId) == null ? null : new PurchaseContext
    {
        OfferType = OfferType,
        OfferInstanceId = OfferInstanceId,
        OfferId = OfferId,
        PurchaseGuid = Guid,
    };
}
