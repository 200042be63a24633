/*
 * Turns a transaction reported by the store into goods for the player and tells the store whether
 * it may close it. ProcessPurchase holds deferred ones back; Deliver then collects its findings in
 * an Order, ties it to a known purchase, finds a way to grant it, creates the server record,
 * grants and finishes. Complete is returned after the grant, so an interrupted delivery stays open
 * at the store, and WasDelivered keeps a repeated report from granting twice. Pending leaves the
 * transaction with the store.
 */
using Core.Economy;
using DorvoBrumo.Backend;
using ZarederIdeve.Contracts.Entities.IAP;

namespace DorvoBrumo.IAP;

/// <summary>
/// Processes a purchase that the store reports: attribution, the record for the server, the grant and the events.
/// </summary>
public sealed partial class IAPService
{
    /// <summary>
    /// These go to analytics and to MarkInFlightFailed. GrantFailed also decides whether the store
    /// watch starts.
    /// </summary>
    const string NoGrantPath = "no_grant_path", RecordPersistFailed = "record_persist_failed", GrantFailed = "grant_failed";

    PurchaseProcessingResult IStoreListener.ProcessPurchase(StoreProduct product) => ProcessPurchase(product, isPendingOne: true);

    /// <param name="isPendingOne">False for a transaction that is known to be older than the purchase under way.</param>
    PurchaseProcessingResult ProcessPurchase(StoreProduct product, bool isPendingOne) =>
        Deferred(product) ? PurchaseProcessingResult.Pending : TryDeliver(product, isPendingOne);

    PurchaseProcessingResult TryDeliver(StoreProduct product, bool isPendingOne)
    {
        try { return Deliver(product, isPendingOne); }
        catch (Exception exception)
        {
            Log.Exception(exception);
            // Asked again, because the grant may have happened since Deliver began. If a step in
            // Finish throws after the grant, the answer is Complete; if the record step throws
            // before it, the answer is Pending.
            return WasDelivered(product.TransactionId) ? PurchaseProcessingResult.Complete : PurchaseProcessingResult.Pending;
        }
    }

    PurchaseProcessingResult Deliver(StoreProduct product, bool isPendingOne)
    {
        var order = new Order(product, WasDelivered(product.TransactionId));

        // A transaction that is reported twice must not pass for the next purchase of the same product.
        if (isPendingOne && !(order.WasDelivered && product.Type == ProductType.Consumable && IsInHistory(product.TransactionId)))
            Attribute(order);
        // A transaction delivered earlier skips the grant but still reaches Finish, so the store
        // gets its Complete and a matching purchase under way gets its answer.
        if (!order.WasDelivered)
        {
            // The order matters: FindGrantPath can set the link and guid that the record needs,
            // and the record must exist before the goods are handed out. An unattributed
            // non-consumable, such as a restored one, is granted without a record.
            if (!FindGrantPath(order)) return LeaveUndeliverablePending(order, NoGrantPath);
            if (order.IsAttributed && !QueueServerRecord(order)) return LeaveUndeliverablePending(order, RecordPersistFailed);
            if (Grant(order) is { } problem) return LeaveUndeliverablePending(order, problem);
        }

        Finish(order);
        return PurchaseProcessingResult.Complete;
    }

    /// <summary>
    /// The purchase of this run takes precedence over the saved entry. Failed entries are included,
    /// because a payment that was reported as failed or unanswered can still go through; its old
    /// failure reason then becomes RecoveredAfter.
    /// </summary>
    void Attribute(Order order)
    {
        if (m_pending?.ProductId == order.ProductId)
        {
            (order.Pending, order.Guid, order.Context) = (m_pending, m_pending.Guid, m_pending.Context);
        }
        else if (FindInFlight(order.ProductId, includeFailed: true) is { } attempt)
        {
            (order.Guid, order.Context) = (attempt.Guid, ContextOf(attempt));
            if (attempt.FailedAtUnix > 0) order.RecoveredAfter = attempt.FailReason;
        }

        // Without a guid the order has no claim to the link, which is stored by product id and may
        // belong to another purchase.
        order.OwnsInFlightEntry = order.IsAttributed;
        if (order.IsAttributed) order.Link = LinkOf(order.ProductId);
    }

    /// <summary>Looks up the storefront offer if the product has no handler of its own, or the purchase is unknown.</summary>
    bool FindGrantPath(Order order)
    {
        // A consumable that matches no purchase goes to Recover, since it can be bought repeatedly
        // and needs a guid of its own. Other unattributed products pass if they have a reward
        // handler.
        if (!order.IsAttributed && order.Product.Type == ProductType.Consumable) return Recover(order);
        if (order.Link != null || m_rewardHandlers.ContainsKey(order.ProductId)) return true;
        // Reached with neither link nor handler, for example when an attributed storefront
        // purchase has lost its link. The current storefront is then the last chance; an
        // unattributed order fails here.
        if (!order.IsAttributed || Shop == null || !Shop.TryLinkRecoveredPurchase(order.ProductId, out var link)) return false;
        Shop.AttachPurchaseGuid(order.ProductId, order.Guid!);
        order.Link = link;
        Log.Message($"[IAP] Re-linked fresh purchase '{order.ProductId}' to current storefront offer '{link.OfferId}'.");
        return true;
    }

    bool Recover(Order order)
    {
        // The existing link is looked up before TryLinkRecoveredPurchase so that the log can tell
        // an earlier link from a new one.
        string id = order.ProductId, which = LinkOf(id) != null ? "existing" : "current";
        // True when an older transaction turns up while the same product is being bought again, as
        // TryConsume can cause.
        bool isAnotherPending = m_pending?.ProductId == id;
        if (Shop != null && Shop.TryLinkRecoveredPurchase(id, out var link))
        {
            // The server keeps one record for each purchase id, so this purchase must not take that of the one under way.
            if (string.IsNullOrEmpty(link.PurchaseGuid)) Shop.AttachPurchaseGuid(id, NewId());
            (order.Link, order.Guid) = (link, isAnotherPending ? NewId() : link.PurchaseGuid);
            Log.Message($"[IAP] Linked unattributed consumable delivery '{id}' to {which} storefront offer '{link.OfferId}'.");
        }
        else if (m_rewardHandlers.ContainsKey(id))
        {
            order.Guid = NewId();
            Log.Warning(
                $"[IAP] Treating unattributed consumable delivery '{id}' as recovered through its compiled reward handler.");
        }

        // Also set when neither route worked; the guid is still null then, and Deliver reports
        // NoGrantPath.
        order.RecoveredAfter = "unattributed";
        // With another purchase of the product under way, the saved entry and link are that
        // purchase's, and Finish must not remove them.
        order.OwnsInFlightEntry = !isAnotherPending;
        return order.IsAttributed;
    }

    /// <summary>
    /// False stops Deliver before the grant, so no attributed purchase is granted without a record
    /// and the transaction stays open at the store.
    /// </summary>
    bool QueueServerRecord(Order order)
    {
        Listeners.Notify(FreshPurchaseProcessing, order.ProductId);
        try { order.Record = CreateIAPRecord(order.Product, order.Guid!, order.Link); }
        catch (Exception exception)
        {
            Log.Exception(
                new InvalidOperationException($"[IAP] Failed to create backend IAP record for '{order.ProductId}'.", exception));
            return false;
        }

        var record = order.Record;
        Log.Message($"[IAP] Purchase completed: product='{order.ProductId}' tx={order.TransactionId} guid={order.Guid} "
            + $"{(order.Pending != null ? "this session" : "resumed")} offer='{record.ShopOfferId}' "
            + $"storefront='{record.ShopStorefrontKey}' step={record.ShopStep} reset='{record.ShopResetKey}' "
            + $"shopVersion={record.ShopVersion} tags=[{string.Join(',', record.ShopTags ?? [])}] usd={record.USDPrice:0.00} "
            + $"store={record.LocalizedPriceString} {record.ISOCurrencyCode} rewards=[{DescribeRewards(record.Rewards)}]");
        return true;
    }

    void Finish(Order order)
    {
        // Blocks new purchases while listeners run, also for a recovered order, which has no
        // m_pending to do so.
        m_deliveringPurchaseResult = true;
        try
        {
            // Keeps a redelivered transaction from being recorded and announced as fresh a second
            // time.
            if (order.IsAttributed && !IsInHistory(order.TransactionId))
            {
                RecordPurchase(order.Product);
                Listeners.Notify(FreshPurchased, order.ProductId);
            }

            if (order.Delivery != null)
            {
                SendPurchaseAnalytics(order, order.Delivery);
                Listeners.Notify(Delivered, order.Delivery);
            }

            // Raised for restored and previously delivered products too, unlike FreshPurchased.
            Listeners.Notify(Purchased, order.ProductId);
        }
        finally
        {
            // Cleared after the listeners have run and before the callback is answered, so the
            // callback finds the slot free.
            if (order.Pending != null) m_pending = null;
            m_deliveringPurchaseResult = false;
            if (order.OwnsInFlightEntry) ForgetPurchase(order.ProductId);
        }

        order.Pending?.Answer(true);
    }

    PurchaseProcessingResult LeaveUndeliverablePending(Order order, string reason)
    {
        TalvenAnalytics.SendEvent(new IAPUndeliverableAnalyticsEvent(order.ProductId, order.TransactionId, reason));
        Log.Error($"[IAP] Consumable delivery '{order.ProductId}' tx={order.TransactionId} has no grant path; "
            + "leaving the store transaction pending for redelivery.");
        // The entry is marked and not deleted, so that Attribute can still find its guid and
        // context when the store reports the transaction again.
        MarkInFlightFailed(order.ProductId, reason);
        // No purchase of this run is waiting for this order, so there is no caller to answer and
        // no failure to raise.
        if (order.Pending == null) return PurchaseProcessingResult.Pending;
        // A grant may succeed on a later try, and the watch regularly asks the store to restore
        // its transactions.
        if (reason == GrantFailed) StartReconcile();
        m_deliveringPurchaseResult = true;
        Listeners.Notify(PurchaseFailed, order.ProductId);
        (m_pending, m_deliveringPurchaseResult) = (null, false);
        order.Pending.Answer(false);
        return PurchaseProcessingResult.Pending;
    }

    static void SendPurchaseAnalytics(Order order, PurchaseDelivery delivery)
    {
        var listing = order.Product.Metadata;
        // The link comes from the order and isn't looked up by product id, which could yield that
        // of another purchase of the same product.
        var facts = new IapPurchaseFacts(order.ProductId, listing?.Title, delivery.PurchaseGuid, order.Link, order.Record?.Rewards)
        {
            CampaignSegment = order.Record?.CampaignSegment ?? "",
            OfferType = delivery.OfferType,
            OfferInstanceId = delivery.OfferInstanceId,
            Origin = delivery.Origin,
        };
        TalvenAnalytics.SendEvent(
            new IAPPurchaseAnalyticsEvent(facts, listing, order.TransactionId, order.Record?.USDPrice ?? 0, order.RecoveredAfter));
    }

    /// <summary>The working state of one reported transaction.</summary>
    sealed class Order(StoreProduct product, bool wasDelivered)
    {
        public StoreProduct Product => product;

        public string ProductId => product.Id;

        /// <summary>
        /// Read once when the order is made, so the steps share one id; ProductId is read from the
        /// product on each use.
        /// </summary>
        public string? TransactionId { get; } = product.TransactionId;

        public bool WasDelivered => wasDelivered;

        /// <summary>The purchase counts as bought on this device.</summary>
        public bool IsAttributed => Guid != null;

        /// <summary>Set if it was started in this run.</summary>
        public PendingPurchase? Pending { get; set; }

        /// <summary>The product's saved in-flight entry and link belong to this purchase, and are removed with it.</summary>
        public bool OwnsInFlightEntry { get; set; }

        /// <summary>
        /// Set by Attribute or Recover. While it is null, the order gets no server record and no
        /// entry in the purchase history.
        /// </summary>
        public string? Guid { get; set; }

        public PurchaseContext? Context { get; set; }

        public BackendShop.Pending? Link { get; set; }

        /// <summary>Why it had been given up; null for a purchase that went straight through.</summary>
        public string? RecoveredAfter { get; set; }

        public IAPRecord? Record { get; set; }

        /// <summary>Null if nothing had to be granted.</summary>
        public PurchaseDelivery? Delivery { get; set; }
    }
}
