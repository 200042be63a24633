using DorvoBrumo.Backend.Save;

namespace DorvoBrumo.IAP;

/// <summary>Grants a transaction exactly once, at whatever point the program is killed: <see cref="Grant"/>, then save.</summary>
sealed class PurchaseGrants(ProductCatalog catalog)
{
    public const string GrantsCollection = "iap_grants";

    /// <summary>In the cloud save: the transactions that were granted on this account.</summary>
    const string AppliedKey = "iap_applied";

    readonly HashSet<string> m_saving = [];

    /// <summary>What was granted and isn't on disk, by transaction.</summary>
    readonly Dictionary<string, PurchaseDelivery> m_unsaved = [];

    /// <inheritdoc cref="IAPService.DynamicRewardGranter"/>
    public Func<PurchaseDelivery, bool>? DynamicRewardGranter { get; set; }

    LocalCache<IapGrantRecord> GrantCache => field ??= new(GrantsCollection);

    public static HashSet<string> ReadApplied() => IapReplayPlan.Parse(PlayerSaveService.Instance.Load<string>(AppliedKey));

    public static void MarkApplied(params IEnumerable<string> transactionIds) =>
        Config.Set(AppliedKey, IapReplayPlan.Join(ReadApplied().Union(transactionIds)), ConfigFlags.Synced);

    public IapGrantRecord? FindRecord(string? transactionId) =>
        !string.IsNullOrEmpty(transactionId) && GrantCache.TryGet(transactionId, out var record) ? record : null;

    /// <summary>Its goods are being written.</summary>
    public bool IsSaving(string? transactionId) => m_saving.Contains(transactionId ?? "");

    /// <summary>Its goods were granted, and aren't on the disk.</summary>
    public bool IsUnsaved(string? transactionId) => m_unsaved.ContainsKey(transactionId ?? "");

    /// <returns>False if nothing could be granted, and the purchase must stay pending.</returns>
    public bool Grant(PurchaseOrder order)
    {
        string transaction = order.TransactionId ?? "";
        if (catalog.IsConsumable(order.ProductId) && ReadApplied().Contains(transaction))
        {
            Log.Message($"[IAP] '{transaction}' already applied in the cloud save, skipping grant.");
            order.Delivery = m_unsaved.GetValueOrDefault(transaction);
            return true;
        }

        var record = FindRecord(transaction);
        var delivery = DeliveryFor(order, record);
        if (record == null && transaction.Length > 0) TrySaveRecord(RecordFor(delivery));

        bool isGranted = order.Link == null && catalog.HasRewardHandler(order.ProductId)
            ? RunRewardHandler(delivery)
            : GrantListed(delivery, order.Link?.OfferId);
        if (!isGranted) return false;
        if (transaction.Length > 0) MarkApplied(transaction);
        order.Delivery = m_unsaved[transaction] = delivery;
        return true;
    }

    /// <returns>False if the disk doesn't take them. The store must keep the transaction then.</returns>
    public async Promise<bool> SaveAsync(PurchaseOrder order)
    {
        string transaction = order.TransactionId ?? "";

        // Before the first picture nothing can stand still, and the menu is to find everything in place.
        if (!IAPService.Instance.IsCovered)
        {
            GlobalSave.SaveToDisk();
            GlobalSave.CurrentFile.WaitForPendingSave();
        }

        m_saving.Add(transaction);
        try
        {
            if (!await GlobalSave.SaveToDiskAsync()) return false;
        }
        finally { m_saving.Remove(transaction); }

        m_unsaved.Remove(transaction);
        if (FindRecord(transaction) is not { } record) return true;
        record.Delivered = true;
        TrySaveRecord(record);
        return true;
    }

    static PurchaseDelivery DeliveryFor(PurchaseOrder order, IapGrantRecord? record) => new()
    {
        ProductId = order.ProductId,
        TransactionId = order.TransactionId,
        PurchaseGuid = order.PurchaseGuid ?? record?.PurchaseGuid,
        GrantId = record?.GrantId ?? Guid.NewGuid().ToString("N"),
        OfferType = order.Attempt?.OfferType ?? record?.OfferType,
        OfferInstanceId = order.Attempt?.OfferInstanceId ?? record?.OfferInstanceId,
        OfferId = order.Attempt?.OfferId ?? record?.OfferId,
        Origin = order.IsAttributed ? PurchaseOrigin.Fresh : PurchaseOrigin.Redelivery,
        Goods = order.Goods,
    };

    static IapGrantRecord RecordFor(PurchaseDelivery delivery) => new()
    {
        TransactionId = delivery.TransactionId!,
        ProductId = delivery.ProductId,
        PurchaseGuid = delivery.PurchaseGuid,
        GrantId = delivery.GrantId,
        Origin = delivery.Origin.ToContractString(),
        OfferType = delivery.OfferType,
        OfferInstanceId = delivery.OfferInstanceId,
        OfferId = delivery.OfferId,
        AtMs = TimeUtility.UnixMilliseconds,
    };

    void TrySaveRecord(IapGrantRecord record)
    {
        try { GrantCache.CreateOrUpdate(record.TransactionId, record); }
        catch (Exception exception)
        {
            Log.Warning($"[IAP] Could not persist the grant record for '{record.ProductId}': {exception.Message}");
        }
    }

    /// <returns>False if the handler threw. The purchase is then tried again, under the grant id of what it has paid so far.</returns>
    bool RunRewardHandler(PurchaseDelivery delivery)
    {
        Log.Message($"[IAP] Processing purchase of '{delivery.ProductId}' ({delivery.Origin}).");
        try
        {
            catalog.RunRewardHandler(delivery);
            return true;
        }
        catch (Exception exception)
        {
            Log.Exception(exception);
            return false;
        }
    }

    /// <summary>For a product without a handler, and for the server's storefront.</summary>
    bool GrantListed(PurchaseDelivery delivery, string? offerId)
    {
        string id = delivery.ProductId!;
        if (DynamicRewardGranter == null)
        {
            Log.Error($"[IAP] Storefront purchase '{id}' (offer '{offerId}') has no reward granter — nothing granted.");
            return false;
        }

        Log.Message($"[IAP] Granting storefront offer '{offerId}' for '{id}' ({delivery.Rewards?.Count ?? 0} reward(s)).");
        try
        {
            if (DynamicRewardGranter(delivery)) return true;
        }
        catch (Exception exception) { Log.Exception(exception); }

        Log.Warning($"[IAP] Storefront offer '{offerId}' granted nothing for '{id}'.");
        return false;
    }
}
