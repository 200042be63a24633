using System.Text.Json.Serialization;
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
    public static List<InFlightPurchase> Load()
    {
        var entries = StoredRows.Read<InFlightPurchase>(InFlightKey, "[IAP] Ignoring unreadable in-flight purchases: ");
        foreach (var old in entries.FindAll(static entry => StoredRows.IsOlder(entry.AtUnix, s_maxAge)))
        {
            old.Buyer = "";
            if (!old.IsPaid) entries.Remove(old);
        }

        return entries;
    }

    public static InFlightPurchase? Find(string? guid) => Load().Find(entry => entry.Guid == guid);

    /// <summary>The player's payment for the product waits for approval.</summary>
    public static bool IsWaiting(string productId) => Load().Exists(entry =>
        entry.ProductId == productId && entry is { FailReason: IAPService.DeferredReason, IsOfOtherAccount: false });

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
        var purchase = new InFlightPurchase
        {
            ProductId = productId,
            Guid = purchaseGuid,
            OfferType = context.OfferType,
            OfferInstanceId = context.OfferInstanceId,
            OfferId = context.OfferId,
            Goods = context.Goods,
            PriceUsd = priceUsd,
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
        if (paid == null) entries.Add(paid = new InFlightPurchase { ProductId = product.Id, Guid = guid, Buyer = product.Buyer });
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
        if (LinkOf(productId) is { } link && link.PurchaseGuid == guid) Shop!.CancelPurchase(productId);
        var entries = Load();
        if (entries.RemoveAll(entry => entry.Guid == guid) > 0) Save(entries);
    }

    static bool Save(List<InFlightPurchase> entries) => StoredRows.Write(InFlightKey, entries);
}

/// <summary>A purchase that the store has been asked for, or is about to be.</summary>
sealed class InFlightPurchase
{
    [JsonPropertyName("p")] public string ProductId { get; init; } = "";

    [JsonPropertyName("g")] public string Guid { get; init; } = "";

    [JsonPropertyName("t")] public long AtUnix { get; init; } = TimeUtility.UnixSeconds;

    [JsonPropertyName("ot")] public string? OfferType { get; init; }

    [JsonPropertyName("oi")] public string? OfferInstanceId { get; init; }

    [JsonPropertyName("od")] public string? OfferId { get; init; }

    [JsonPropertyName("w")] public PurchaseGoods? Goods { get; init; }

    [JsonPropertyName("usd")] public float PriceUsd { get; init; }

    /// <summary>0 while it hasn't failed.</summary>
    [JsonPropertyName("f")] public long FailedAtUnix { get; set; }

    [JsonPropertyName("r")] public string FailReason { get; set; } = "";

    /// <summary>Null for a purchase outside the server's storefront.</summary>
    [JsonPropertyName("link")] public BackendShop.Pending? Link { get; init; }

    /// <summary>The account that has begun it; empty if that isn't known.</summary>
    [JsonPropertyName("b")] public string Buyer { get; set; } = "";

    /// <summary>Set if it was paid while another account was played.</summary>
    [JsonPropertyName("x")] public string? TransactionId { get; set; }

    [JsonPropertyName("c")] public string? Receipt { get; set; }

    [JsonIgnore] public bool IsPaid => TransactionId != null;

    [JsonIgnore] public bool IsOfOtherAccount => IsAbsent(Buyer);

    public static bool IsAbsent(string buyer) => buyer.Length > 0 && buyer != PlayerSaveOwner.Id;
}
