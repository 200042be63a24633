/*
 * Keeps a stored list of purchase attempts, at most one per product, with the offer each came
 * from. RememberInFlight adds an attempt, MarkInFlightFailed stamps it, ForgetPurchase removes it,
 * and FindInFlight with ContextOf turns it back into an offer context. Nothing is cached: each
 * change loads the list, edits it and writes all of it back.
 */
using System.Text.Json.Nodes;
using DorvoBrumo.Backend;

namespace DorvoBrumo.IAP;

/// <summary>Remembers started purchases on disk, so that a delivery after a restart still finds the offer that sold it.</summary>
public sealed partial class IAPService
{
    public const string InFlightKey = "iap_in_flight";

    static readonly TimeSpan s_inFlightMaxAge = TimeSpan.FromDays(30);

    static List<InFlight> LoadInFlight() =>
        StoredRows.Read(InFlightKey, "[IAP] Ignoring unreadable in-flight purchases: ", ReadInFlight);

    /// <summary>
    /// Gives null for a row without product or guid, and for one older than 30 days. As changes
    /// write back only what was loaded, such rows vanish from the disk with the next save.
    /// </summary>
    static InFlight? ReadInFlight(JsonObject row)
    {
        if (row.Str("p") is not { Length: > 0 } productId || row.Str("g") is not { Length: > 0 } guid) return null;
        if (StoredRows.IsOlder(row.Long("t"), s_inFlightMaxAge)) return null;
        return new InFlight(productId, guid, row.Long("t"), row.Str("ot"), row.Str("oi"), row.Str("od"))
        {
            FailedAtUnix = row.Long("f"),
            FailReason = row.Str("r") ?? "",
        };
    }

    static void SaveInFlight(List<InFlight> entries) => StoredRows.Write(InFlightKey, entries, static entry =>
    {
        var row = new JsonObject
        {
            ["p"] = entry.ProductId,
            ["g"] = entry.Guid,
            ["t"] = entry.AtUnix,
            ["f"] = entry.FailedAtUnix,
            ["r"] = entry.FailReason,
        };
        // Absent offer fields are left out, so that they read back as null and ContextOf can tell
        // that there was no offer.
        if (entry.OfferType != null) row["ot"] = entry.OfferType;
        if (entry.OfferInstanceId != null) row["oi"] = entry.OfferInstanceId;
        if (entry.OfferId != null) row["od"] = entry.OfferId;
        return row;
    });

    static InFlight? FindInFlight(string productId, bool includeFailed) =>
        LoadInFlight().Find(entry => entry.ProductId == productId && (includeFailed || entry.FailedAtUnix == 0));

    /// <summary>
    /// A new attempt replaces the product's older one, failed or not, so a later delivery is
    /// matched to the latest guid and offer.
    /// </summary>
    static void RememberInFlight(string productId, string purchaseGuid, PurchaseContext? context)
    {
        var entries = LoadInFlight();
        entries.RemoveAll(entry => entry.ProductId == productId);
        entries.Add(
            new(productId, purchaseGuid, TimeUtility.UnixSeconds, context?.OfferType, context?.OfferInstanceId, context?.OfferId));
        SaveInFlight(entries);
    }

    /// <summary>The entry stays: the store may deliver the product after all.</summary>
    static void MarkInFlightFailed(string productId, string? reason)
    {
        var entries = LoadInFlight();
        // Without an entry there is nothing to mark, and the disk isn't touched.
        if (entries.Find(entry => entry.ProductId == productId) is not { } failed) return;
        (failed.FailedAtUnix, failed.FailReason) = (TimeUtility.UnixSeconds, reason ?? "");
        SaveInFlight(entries);
    }

    /// <summary>Drops the product's entry and its link to the storefront.</summary>
    static void ForgetPurchase(string productId)
    {
        Shop?.CancelPurchase(productId);
        var entries = LoadInFlight();
        if (entries.RemoveAll(entry => entry.ProductId == productId) > 0) SaveInFlight(entries);
    }

    static PurchaseContext? ContextOf(InFlight? attempt)
    {
        // One offer field is enough for a context: with only OfferInstanceId set, the chain yields
        // that value and the context is built. A null result means no attempt or no offer, so
        // attempt can't be null below.
        if ((attempt?.OfferType ?? attempt?.OfferInstanceId ?? attempt?.OfferId) == null) return null;
        return new PurchaseContext
        {
            OfferType = attempt!.OfferType,
            OfferInstanceId = attempt.OfferInstanceId,
            OfferId = attempt.OfferId,
            PurchaseGuid = attempt.Guid,
        };
    }

    /// <summary>
    /// AtUnix is in seconds and decides when the entry expires. Only the failure fields can change
    /// after creation.
    /// </summary>
    sealed record InFlight(string ProductId, string Guid, long AtUnix, string? OfferType, string? OfferInstanceId, string? OfferId)
    {
        /// <summary>0 while it hasn't failed.</summary>
        public long FailedAtUnix { get; set; }

        public string FailReason { get; set; } = "";
    }
}
