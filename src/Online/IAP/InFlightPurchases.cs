using System.Text.Json;
using System.Text.Json.Nodes;
using DorvoBrumo.Backend;
using DorvoBrumo.Backend.Save;

namespace DorvoBrumo.IAP;

/// <summary>
/// Remembers started purchases on disk, each with its goods and its buyer. The store's answer names the purchase, and so finds them
/// however late it comes, and whoever plays.
/// </summary>
static class InFlightPurchases
{
    public const string InFlightKey = "iap_in_flight";

    /// <summary>A purchase that the store leaves unanswered for so long is forgotten, and a buyer counts as gone.</summary>
    static readonly TimeSpan s_maxAge = TimeSpan.FromDays(365);

    static BackendShop? Shop => BackendService.Instance.Shop;

    /// <summary>In the order in which they began.</summary>
    public static List<InFlightPurchase> Load() =>
        StoredRows.Read(InFlightKey, "[IAP] Ignoring unreadable in-flight purchases: ", ReadEntry);

    public static InFlightPurchase? Find(string? guid) => Load().Find(entry => entry.Guid == guid);

    /// <summary>The offer of the server's storefront that the product is being bought for.</summary>
    public static BackendShop.Pending? LinkOf(string productId) =>
        Shop != null && Shop.TryPeekPending(productId, out var link) ? link : null;

    public static string Describe(BackendShop.Pending link) =>
        $"offer='{link.OfferId}' storefront='{link.StorefrontKey}' step={link.Step} reset='{link.ResetKey}' "
        + $"shopVersion={link.ShopVersion} tags=[{string.Join(',', link.Tags ?? [])}] usd={link.PriceUsdCents / 100f:0.00} "
        + $"purchases={link.PurchasesBefore}/{(link.MaxPurchases < 1 ? "∞" : link.MaxPurchases)} "
        + $"rewards=[{ProductCatalog.DescribeRewards(ProductCatalog.ToIapRewards(link.Rewards))}]";

    public static InFlightPurchase Remember(
        string productId, string purchaseGuid, PurchaseContext context, BackendShop.Pending? link, float priceUsd)
    {
        var purchase = new InFlightPurchase(productId, purchaseGuid, TimeUtility.UnixSeconds, context, priceUsd)
        {
            Link = link,
            Buyer = PlayerSaveOwner.Id,
        };
        Save([.. Load().Where(entry => entry.Guid != purchaseGuid), purchase]);
        return purchase;
    }

    /// <summary>The entry stays: the store hasn't answered, or the game couldn't deliver.</summary>
    public static void MarkFailed(string? guid, string? reason)
    {
        var entries = Load();
        if (entries.Find(entry => entry.Guid == guid) is not { } failed) return;
        (failed.FailedAtUnix, failed.FailReason) = (TimeUtility.UnixSeconds, reason ?? "");
        Save(entries);
    }

    /// <summary>Keeps the purchase until its buyer plays again, also one that this device no longer knows.</summary>
    /// <returns>False if the disk doesn't take it: then the store must keep it.</returns>
    public static bool TryKeepPaid(StoreProduct product, string guid)
    {
        var entries = Load();
        var paid = entries.Find(entry => entry.Guid == guid);
        if (paid == null)
            entries.Add(paid = new(product.Id, guid, TimeUtility.UnixSeconds, new PurchaseContext(), 0) { Buyer = product.Buyer });
        (paid.TransactionId, paid.Receipt) = (product.TransactionId ?? "", product.Receipt);
        return Save(entries);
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
        if (LinkOf(productId, guid) != null) Shop?.CancelPurchase(productId);
        var entries = Load();
        if (entries.RemoveAll(entry => entry.Guid == guid) > 0) Save(entries);
    }

    static BackendShop.Pending? LinkOf(string productId, string? guid) =>
        LinkOf(productId) is { } link && link.PurchaseGuid == guid ? link : null;

    static InFlightPurchase? ReadEntry(JsonObject row)
    {
        if (row.Str("p") is not { Length: > 0 } productId || row.Str("g") is not { Length: > 0 } guid) return null;
        string? transactionId = row.Str("x");
        bool isOld = StoredRows.IsOlder(row.Long("t"), s_maxAge);
        if (transactionId == null && isOld) return null;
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
            Link = (row["l"] as JsonObject)?.Deserialize<BackendShop.Pending>() ?? LinkOf(productId, guid),
            Buyer = isOld ? "" : row.Str("b") ?? "",
            TransactionId = transactionId,
            Receipt = row.Str("c"),
        };
    }

    static bool Save(List<InFlightPurchase> entries) => StoredRows.Write(InFlightKey, entries, static entry =>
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
        if (entry.Link != null) row["l"] = JsonSerializer.SerializeToNode(entry.Link);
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

    /// <summary>Null for a purchase outside the server's storefront.</summary>
    public BackendShop.Pending? Link { get; init; }

    /// <summary>The account that has begun it; empty if that isn't known.</summary>
    public string Buyer { get; set; } = "";

    /// <summary>Set if it was paid while another account was played.</summary>
    public string? TransactionId { get; set; }

    public string? Receipt { get; set; }

    public bool IsPaid => TransactionId != null;

    public bool IsOfOtherAccount => IsAbsent(Buyer);

    public static bool IsAbsent(string buyer) => buyer.Length > 0 && buyer != PlayerSaveOwner.Id;
}
