/*
 * Builds the server's record of a purchase and keeps it in a persistent job until it is uploaded.
 * Each account has its own job key, and a shared key holds records that belong to no account yet.
 * CreateIAPRecord looks in both queues for the purchase, and only if it finds none does it call
 * BuildRecord and store the account's list again with the new record. The reconcile in turn asks
 * HasPendingUploads whether the server's list can be complete.
 */
using System.Text.Json;
using System.Text.Json.Nodes;
using DorvoBrumo.Backend;
using Engine.Loop;
using Foundation.WorkScheduling;
using ZarederIdeve.Contracts.Entities.IAP;

namespace DorvoBrumo.IAP;

/// <summary>Writes the server's record of each purchase into a persistent job of the account that has paid.</summary>
public sealed partial class IAPService
{
    /// <summary>Of the account that is played, or of no account yet.</summary>
    public bool HasPendingUploads => HasUploads(IAPRecordCreationJob.Key) || HasUploads(OwnUploadsKey);

    /// <summary>
    /// Worked out at each call, so it follows a switch of account.
    /// </summary>
    static string OwnUploadsKey => IAPRecordCreationJob.KeyOf(Backend.PlayerId);

    /// <summary>The receipt nests JSON as text in JSON. It proves the payment, and so is never logged.</summary>
    static string? PurchaseTokenOf(StoreProduct product)
    {
        // Each level is a string that is parsed anew: receipt, Payload, json, purchaseToken. A
        // level that is missing or unreadable gives null, which passes through the remaining
        // calls, and the record is then built without a token.
        string? token = Member(Member(Member(product.Receipt, "Payload"), "json"), "purchaseToken");
        if (token == null) Log.Error($"[IAP] The receipt of '{product.Id}' holds no purchase token.");
        return token;

        static string? Member(string? json, string name)
        {
            // Null input becomes the JSON text "null", which parses to no object and so gives null
            // instead of throwing.
            try { return (JsonNode.Parse(json ?? "null") as JsonObject)?.Str(name); }
            catch (JsonException) { return null; }
        }
    }

    static bool HasUploads(string key) => PersistentJobService.Instance.JobExists(key);

    /// <summary>
    /// Gives an empty list when there is no job, a job of another type or one without records, so
    /// callers can search and add without checks.
    /// </summary>
    static List<IAPRecord> QueuedRecords(string key) =>
        HasUploads(key) && PersistentJobService.Instance.GetJob(key) is IAPRecordCreationJob job ? job.Records ?? [] : [];

    /// <summary>
    /// Takes the player as an argument, so it can differ from the account that is played. The set
    /// may contain null, from records without a transaction.
    /// </summary>
    static HashSet<string?> PendingUploadTransactions(string player) =>
        [.. QueuedRecords(IAPRecordCreationJob.Key).Concat(QueuedRecords(IAPRecordCreationJob.KeyOf(player)))
            .Select(record => record.TransactionId)];

    /// <summary>Queues the record, unless the purchase has one in the queue already.</summary>
    /// <exception cref="InvalidOperationException">The record can't be made or stored.</exception>
    IAPRecord CreateIAPRecord(StoreProduct product, string purchaseGuid, BackendShop.Pending? link)
    {
        string key = OwnUploadsKey;
        var records = QueuedRecords(key);
        // The shared queue is searched too, so that a purchase recorded before the account was
        // known isn't queued twice.
        var record = records.Find(IsThisPurchase) ?? QueuedRecords(IAPRecordCreationJob.Key).Find(IsThisPurchase);
        if (record == null)
        {
            records.Add(record = BuildRecord(product, purchaseGuid, link));
            // The job holds the whole list, so the older records are stored again along with the
            // new one.
            if (PersistentJobService.Instance.AddJob(new IAPRecordCreationJob { Records = records }, key) == null)
                throw new InvalidOperationException("Could not persist IAP record job.");
        }

        // A record found only by its transaction carries the guid of another attempt, and isn't
        // noted under this one.
        if (link != null && record.ClientPurchaseId == purchaseGuid)
            Shop?.NoteUnconfirmedPurchase(purchaseGuid, link.OfferId, link.ResetKey);
        return record;

        // Empty transaction ids don't count as a match; otherwise two purchases without one would
        // be taken for the same.
        bool IsThisPurchase(IAPRecord queued) => queued.ClientPurchaseId == purchaseGuid
            || (!string.IsNullOrEmpty(product.TransactionId) && queued.TransactionId == product.TransactionId);
    }

    IAPRecord BuildRecord(StoreProduct product, string purchaseGuid, BackendShop.Pending? link)
    {
        var metadata = m_recordMetadata.GetValueOrDefault(product.Id);
        // The price below relies on this check: without a link it reads the metadata, which then
        // can't be null.
        if (metadata == null && link == null)
        {
            throw new InvalidOperationException(
                $"Product '{product.Id}' has no shop-manifest metadata and no storefront offer for its IAP record.");
        }

        var listing = product.Metadata ?? throw new InvalidOperationException($"Product '{product.Id}' has no store metadata.");
        // With a link, the price comes from the offer's cents, so 499 gives 4.99. Without one it
        // is the registered price, and ShopStep is -1 because 0 could be a real step.
        return new IAPRecord
        {
            PlayerId = Backend.PlayerId is { Length: > 0 } player ? player : null,
            AnalyticsSessionId = CommonAnalyticsValues.SessionId,
            ClientPurchaseId = purchaseGuid,
            Platform = "android",
            IsSandbox = ApplicationUtility.IsSandbox,
            ProductId = product.Id,
            ProductTitle = metadata?.ProductTitle is { Length: > 0 } title ? title : link?.OfferId ?? product.Id,
            PurchaseDateUtc = Time.UtcNow.UtcDateTime,
            TransactionId = product.TransactionId,
            PurchaseToken = PurchaseTokenOf(product),
            USDPrice = link != null ? link.PriceUsdCents / 100f : metadata!.PriceUSD,
            LocalizedPrice = (float)listing.Price,
            LocalizedPriceString = listing.PriceString,
            ISOCurrencyCode = listing.CurrencyCode,
            Rewards = RewardsFor(product.Id, link),
            CampaignSegment = Backend.LastAttribution?.Segment,
            ShopOfferId = link?.OfferId,
            ShopStorefrontKey = link?.StorefrontKey,
            ShopStep = link?.Step ?? -1,
            ShopResetKey = link?.ResetKey,
            ShopVersion = link?.ShopVersion,
            ShopTags = link?.Tags?.ToList(),
        };
    }
}
