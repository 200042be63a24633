using System.Text.Json;
using System.Text.Json.Nodes;
using DorvoBrumo.Backend;
using DorvoBrumo.Backend.Save;
using Engine.Loop;
using Foundation.WorkScheduling;
using ZarederIdeve.Contracts.Entities.IAP;

namespace DorvoBrumo.IAP;

/// <summary>Writes the server's record of each purchase into a persistent job of the account that receives it.</summary>
sealed class PurchaseUploads(ProductCatalog catalog)
{
    /// <summary>Of the account that is played, or of no account yet.</summary>
    public static bool HasPending => Has(IAPRecordCreationJob.Key) || Has(OwnKey);

    static string OwnKey => IAPRecordCreationJob.KeyOf(PlayerSaveOwner.Id);

    public static HashSet<string?> PendingTransactions(string player) =>
        [.. QueuedRecords(IAPRecordCreationJob.Key).Concat(QueuedRecords(IAPRecordCreationJob.KeyOf(player)))
            .Select(record => record.TransactionId)];

    /// <summary>
    /// What was bought before the first sign-in belongs to the account that got this device's progress. Another one would be paid
    /// for it again.
    /// </summary>
    public static void AssignToOwner()
    {
        var records = QueuedRecords(IAPRecordCreationJob.Key);
        if (records.Count == 0 || OwnKey == IAPRecordCreationJob.Key) return;
        records.ForEach(static record => record.PlayerId = PlayerSaveOwner.Id);
        records.InsertRange(0, QueuedRecords(OwnKey));
        if (PersistentJobService.Instance.AddJob(new IAPRecordCreationJob { Records = records }, OwnKey) != null)
            PersistentJobService.Instance.RemoveJob(IAPRecordCreationJob.Key);
    }

    /// <summary>Queues the order's record, unless the purchase has one in the queue already.</summary>
    /// <exception cref="InvalidOperationException">The record can't be made, or it can't be stored: then the order has it.</exception>
    public void Add(PurchaseOrder order)
    {
        var (product, purchaseGuid, link) = (order.Product, order.PurchaseGuid!, order.Link);
        string key = OwnKey;
        var records = QueuedRecords(key);
        order.Record = records.Find(IsThisPurchase) ?? QueuedRecords(IAPRecordCreationJob.Key).Find(IsThisPurchase);
        if (order.Record == null)
        {
            records.Add(order.Record = BuildRecord(order));
            if (PersistentJobService.Instance.AddJob(new IAPRecordCreationJob { Records = records }, key) == null)
                throw new InvalidOperationException("Could not persist IAP record job.");
        }

        if (link != null && order.Record.ClientPurchaseId == purchaseGuid)
            BackendService.Instance.Shop?.NoteUnconfirmedPurchase(purchaseGuid, link.OfferId, link.ResetKey);

        bool IsThisPurchase(IAPRecord queued) => queued.ClientPurchaseId == purchaseGuid
            || (!string.IsNullOrEmpty(product.TransactionId) && queued.TransactionId == product.TransactionId);
    }

    static bool Has(string key) => PersistentJobService.Instance.JobExists(key);

    static List<IAPRecord> QueuedRecords(string key) =>
        Has(key) && PersistentJobService.Instance.GetJob(key) is IAPRecordCreationJob job ? job.Records ?? [] : [];

    /// <summary>The receipt nests JSON as text in JSON. It proves the payment, and so is never logged.</summary>
    static string? PurchaseTokenOf(StoreProduct product)
    {
        string? token = Member(Member(Member(product.Receipt, "Payload"), "json"), "purchaseToken");
        if (token == null) Log.Error($"[IAP] The receipt of '{product.Id}' holds no purchase token.");
        return token;

        static string? Member(string? json, string name)
        {
            try { return (JsonNode.Parse(json ?? "null") as JsonObject)?[name]?.ToString(); }
            catch (JsonException) { return null; }
        }
    }

    IAPRecord BuildRecord(PurchaseOrder order)
    {
        var (product, link, goods) = (order.Product, order.Link, order.Goods);
        var metadata = catalog.MetadataOf(product.Id);
        if (metadata == null && link == null && goods == null)
        {
            throw new InvalidOperationException(
                $"Product '{product.Id}' has no shop-manifest metadata and no storefront offer for its IAP record.");
        }

        var listing = product.Metadata ?? throw new InvalidOperationException($"Product '{product.Id}' has no store metadata.");
        return new IAPRecord
        {
            PlayerId = PlayerSaveOwner.Id is { Length: > 0 } player ? player : null,
            AnalyticsSessionId = CommonAnalyticsValues.SessionId,
            ClientPurchaseId = order.PurchaseGuid,
            Platform = "android",
            IsSandbox = ApplicationUtility.IsSandbox,
            ProductId = product.Id,
            ProductTitle = metadata?.ProductTitle is { Length: > 0 } title ? title : link?.OfferId ?? product.Id,
            PurchaseDateUtc = Time.UtcNow.UtcDateTime,
            TransactionId = product.TransactionId,
            PurchaseToken = PurchaseTokenOf(product),
            USDPrice = order.PriceUsd > 0 ? order.PriceUsd : catalog.PriceOf(product.Id, link),
            LocalizedPrice = (float)listing.Price,
            LocalizedPriceString = listing.PriceString,
            ISOCurrencyCode = listing.CurrencyCode,
            Rewards = goods?.All ?? [],
            CampaignSegment = BackendService.Instance.Attribution.LastAttribution?.Segment,
            ShopOfferId = link?.OfferId,
            ShopStorefrontKey = link?.StorefrontKey,
            ShopStep = link?.Step ?? -1,
            ShopResetKey = link?.ResetKey,
            ShopVersion = link?.ShopVersion,
            ShopTags = link != null ? link.Tags?.ToList() : goods?.TagsFor(order.Attempt?.OfferInstanceId),
        };
    }
}
