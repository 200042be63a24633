/*
 * Pays out one store purchase and records the payout so that a retry can recognise it. Grant first
 * skips consumables whose transaction is already in the synced applied set. Otherwise it stores a
 * local record with a grant id, pays through the storefront granter or the product's handler, adds
 * the transaction to the applied set and waits for the disk. Only then is the record marked as
 * delivered. If the payout or the disk write fails, the purchase stays pending and the next
 * attempt reuses the stored grant id.
 */
namespace DorvoBrumo.IAP;

/// <summary>Grants a transaction exactly once, at whatever point the program is killed.</summary>
public sealed partial class IAPService
{
    public const string GrantsCollection = "iap_grants";

    /// <summary>In the cloud save: the transactions that were granted on this account.</summary>
    const string AppliedKey = "iap_applied";

    LocalCache<IapGrantRecord> GrantCache => field ??= new(GrantsCollection);

    static string? ReadKey(string key) => CloudSave.Load<string>(key);

    static HashSet<string> ReadApplied() => IapReplayPlan.Parse(ReadKey(AppliedKey));

    /// <summary>
    /// Rewrites the whole set as the old ids plus the new ones, so entering an id twice changes
    /// nothing.
    /// </summary>
    static void MarkApplied(params IEnumerable<string> transactionIds) =>
        Config.Set(AppliedKey, IapReplayPlan.Join(ReadApplied().Union(transactionIds)), ConfigFlags.Synced);

    /// <summary>Blocks until the save is on disk, once per purchase. False if it couldn't be written.</summary>
    static bool SaveNow()
    {
        GlobalSave.SaveToDisk();
        GlobalSave.CurrentFile.WaitForPendingSave();
        return !GlobalSave.IsDirty;
    }

    IapGrantRecord? FindGrantRecord(string? transactionId) =>
        !string.IsNullOrEmpty(transactionId) && GrantCache.TryGet(transactionId, out var record) ? record : null;

    bool WasDelivered(string? transactionId) =>
        IsInHistory(transactionId) || FindGrantRecord(transactionId) is { Delivered: true };

    /// <returns>Why the purchase must stay pending; null once its goods are on disk.</returns>
    string? Grant(Order order)
    {
        // Without a transaction id there is neither a grant record nor an applied mark, so each
        // attempt gets a new grant id.
        string transaction = order.TransactionId ?? "";
        if (m_catalog.TryGetValue(order.ProductId, out var type)
            && type == ProductType.Consumable && ReadApplied().Contains(transaction))
        {
            Log.Message($"[IAP] '{transaction}' already applied in the cloud save, skipping grant.");
            // An earlier attempt may have paid in memory and then failed to write, so the save
            // must reach the disk before the purchase counts as done.
            return SaveNow() ? null : GrantFailed;
        }

        var record = FindGrantRecord(transaction);
        var delivery = DeliveryFor(order, record);
        // Stored before paying: if the payout fails or the program dies midway, the retry finds
        // this grant id instead of making a new one.
        if (record == null && transaction.Length > 0) TrySaveGrantRecord(record = RecordFor(delivery));

        // The goods, whatever an offer notes about them and the applied set reach the disk together.
        using (GlobalSave.BeginStep())
        {
            bool isGranted = order.Link != null ? GrantShopPurchase(delivery, order) : RunRewardHandler(delivery);
            // Leaves before MarkApplied, so that the next attempt pays instead of skipping.
            if (!isGranted) return GrantFailed;
            if (transaction.Length > 0) MarkApplied(transaction);
        }

        if (!SaveNow()) return GrantFailed;
        order.Delivery = delivery;
        if (record == null) return null;
        record.Delivered = true;
        TrySaveGrantRecord(record);
        return null;
    }

    /// <summary>
    /// Values of the live order win, and the stored record fills the gaps, for example when the
    /// order has no context. Rewards stay null without a storefront link, because the product's own
    /// handler then decides what to pay.
    /// </summary>
    static PurchaseDelivery DeliveryFor(Order order, IapGrantRecord? record) => new()
    {
        ProductId = order.ProductId,
        TransactionId = order.TransactionId,
        PurchaseGuid = order.Guid ?? record?.PurchaseGuid,
        GrantId = record?.GrantId ?? NewId(),
        OfferType = order.Context?.OfferType ?? record?.OfferType,
        OfferInstanceId = order.Context?.OfferInstanceId ?? record?.OfferInstanceId,
        OfferId = order.Context?.OfferId ?? record?.OfferId,
        Origin = order.IsAttributed ? PurchaseOrigin.Fresh : PurchaseOrigin.Redelivery,
        Rewards = order.Link != null ? ToIapRewards(order.Link.Rewards) : null,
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

    /// <summary>
    /// A failed write is only logged and the payout goes on; the price is that a later attempt may
    /// not find this grant id.
    /// </summary>
    void TrySaveGrantRecord(IapGrantRecord record)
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
            // A product without a handler throws here as well, which keeps its purchase pending.
            m_rewardHandlers[delivery.ProductId!](delivery);
            return true;
        }
        catch (Exception exception)
        {
            Log.Exception(exception);
            return false;
        }
    }

    bool GrantShopPurchase(PurchaseDelivery delivery, Order order)
    {
        string id = order.ProductId, offerId = order.Link!.OfferId;
        if (DynamicRewardGranter == null)
        {
            Log.Error($"[IAP] Storefront purchase '{id}' (offer '{offerId}') has no reward granter — nothing granted.");
            return false;
        }

        Log.Message(
            $"[IAP] Granting storefront offer '{offerId}' step {order.Link.Step} for '{id}' ({delivery.Rewards!.Count} "
            + "reward(s)).");
        try
        {
            if (DynamicRewardGranter(delivery)) return true;
        }
        catch (Exception exception) { Log.Exception(exception); }

        Log.Warning($"[IAP] Storefront offer '{offerId}' granted nothing for '{id}'.");
        return false;
    }
}
