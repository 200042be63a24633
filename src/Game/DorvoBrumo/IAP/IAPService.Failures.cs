/*
 * Reports purchases that failed, were deferred or got no answer, and then keeps watching the
 * store, since such a payment can still go through. The store's callbacks and the timeout meet in
 * HandlePurchaseFailed, which informs listeners, frees the slot and marks the saved entry as
 * failed so that a late delivery can be matched to it. StartReconcile sets a deadline and runs one
 * ReconcileWithStore loop, which finishes unconsumed products and asks the store to restore
 * transactions.
 */
using Core.Economy;

namespace DorvoBrumo.IAP;

/// <summary>Failed purchases, and detection of those that went through at the store anyway.</summary>
public sealed partial class IAPService
{
    /// <summary>The store's reason while it still holds an earlier purchase of the product.</summary>
    public const string DuplicateTransactionReason = "DuplicateTransaction";

    public const string UnansweredReason = "Unanswered";

    /// <summary>The store's reason for whatever has no other.</summary>
    const string UnknownReason = "Unknown";

    /// <summary>
    /// After this timeout a silent store no longer blocks other purchases. Time in the store's dialog doesn't count.
    /// </summary>
    public const float StoreTimeoutSeconds = 45;

    /// <summary>
    /// The store was never called, so this reason starts no watch, and the saved entry is forgotten
    /// and not marked as failed.
    /// </summary>
    const string DroppedReason = "DroppedBeforeStoreCall";

    /// <summary>
    /// Each StartReconcile extends the watch to 600 seconds from then. A loop checks every 5
    /// seconds for its first 120 seconds and every 30 seconds after that.
    /// </summary>
    const float ReconcileWatchSeconds = 600;
    const float ReconcileFastTickSeconds = 5;
    const float ReconcileSlowTickSeconds = 30;
    const float ReconcileFastPhaseSeconds = 120;
    const float RestoreTimeoutSeconds = 5;

    /// <summary>Consumables that can't be bought again until the store has finished their last purchase.</summary>
    readonly Dictionary<string, StoreProduct> m_unconsumed = [];

    bool m_isWatchingStore;
    double m_reconcileUntil;

    /// <summary>The failure that is being reported is only a payment that waits for approval, or for the store.</summary>
    public bool IsDeliveringDeferredVerdict => DeferralReason != null;

    /// <summary>
    /// Set just while Defer runs HandlePurchaseFailed, so a listener has to read it during the
    /// event and not later.
    /// </summary>
    public string? DeferralReason { get; private set; }

    void IStoreListener.OnPurchaseFailed(StoreProduct? product, string? reason) => HandlePurchaseFailed(product, reason);

    void IStoreListener.OnPurchaseDeferred(StoreProduct product) => Defer(product, "Deferred");

    async Promise GiveUpIfUnanswered(StoreProduct product, PendingPurchase purchase)
    {
        for (double end = Now + StoreTimeoutSeconds; m_pending == purchase && Now < end;)
        {
            await WaitRealSeconds(1);
            // Each second in the dialog moves the deadline: if it closes after 100 seconds, the
            // purchase is given up at about 145.
            if (m_controller!.IsWaitingForPlayer) end = Now + StoreTimeoutSeconds;
        }

        if (m_pending == purchase) Defer(product, UnansweredReason);
    }

    void Defer(StoreProduct product, string reason)
    {
        DeferralReason = reason;
        try { HandlePurchaseFailed(product, reason); }
        finally { DeferralReason = null; }
    }

    void HandlePurchaseFailed(StoreProduct? product, string? reason)
    {
        // A failure without a product is taken to mean the purchase under way. One that names
        // another product leaves m_pending alone.
        string id = product?.Id ?? m_pending?.ProductId ?? "";
        var pending = m_pending?.ProductId == id ? m_pending : null;
        // Entries already marked as failed are left out, so a failure that the store repeats isn't
        // reported twice.
        var attempt = FindInFlight(id, includeFailed: false);
        if (pending == null && attempt == null)
        {
            Log.Warning($"[IAP] Ignoring stale/spurious purchase failure for '{id}' (no matching pending attempt).");
            // The purchase is in the local history, yet the store still reports on it, so it may
            // be a consumable that was granted but not finished.
            if (product?.TransactionId is { Length: > 0 } transaction && PurchaseCache.Exists(transaction))
                NoteUnconsumed(product);
            return;
        }

        if (reason == DuplicateTransactionReason) NoteUnconsumed(product);
        string details = LinkOf(id) is { } link
            ? $"offer='{link.OfferId}' storefront='{link.StorefrontKey}' step={link.Step} shopVersion={link.ShopVersion}"
            : "(no storefront link)";
        Log.Warning($"[IAP] Purchase failed: product='{id}' reason={reason} {details}");
        if (reason != DroppedReason) StartReconcile();

        m_deliveringPurchaseResult = true;
        // After the return above, at least one of pending and attempt is set, so the guid is
        // always found.
        try { ReportFailure(id, pending?.Guid ?? attempt!.Guid, pending != null ? pending.Context : ContextOf(attempt), reason); }
        finally
        {
            // Done in the finally block, so a throwing listener can't leave the slot taken. The
            // callback is answered last and may buy again.
            if (pending != null) m_pending = null;
            m_deliveringPurchaseResult = false;
            if (reason == DroppedReason) ForgetPurchase(id);
            else MarkInFlightFailed(id, reason);
        }

        pending?.Answer(false);
    }

    void ReportFailure(string productId, string guid, PurchaseContext? context, string? reason)
    {
        TalvenAnalytics.SendEvent(new IAPFailAnalyticsEvent(FactsOf(productId, guid, context), reason));
        Listeners.Notify(PurchaseFailedDetailed, new PurchaseFailure
        {
            ProductId = productId,
            PurchaseGuid = guid,
            Reason = reason,
            OfferType = context?.OfferType,
            OfferInstanceId = context?.OfferInstanceId,
            OfferId = context?.OfferId,
        });
        Listeners.Notify(PurchaseFailed, productId);
    }

    /// <summary>
    /// Other product types and products without a transaction id are passed over. The dictionary
    /// keeps one entry per product id, the latest.
    /// </summary>
    void NoteUnconsumed(StoreProduct? product)
    {
        if (product is not { Type: ProductType.Consumable, TransactionId.Length: > 0 }) return;
        m_unconsumed[product.Id] = product;
        Log.Warning($"[IAP] '{product.Id}' is still unconsumed at the store; reconciling.");
        StartReconcile();
    }

    /// <summary>A purchase whose goods are still owed is delivered first: consuming it without a grant would lose them.</summary>
    void TryConsume(StoreProduct product)
    {
        // Without a receipt there is nothing left to finish; ReconcileWithStore removes such
        // products after its restore.
        if (!product.HasReceipt) return;
        // Passing false for isPendingOne keeps this older transaction from answering a new
        // purchase of the same product. Unless the delivery is Complete, the product stays
        // unconfirmed.
        if (!WasDelivered(product.TransactionId)
            && ProcessPurchase(product, isPendingOne: false) != PurchaseProcessingResult.Complete)
            return;
        Confirm(product);
    }

    void Confirm(StoreProduct product)
    {
        // An exception is logged and goes no further; the product stays in m_unconsumed, so a
        // later tick tries again.
        try { m_controller?.ConfirmPendingPurchase(product); }
        catch (Exception exception) { Log.Exception(exception); }
    }

    void StartReconcile()
    {
        m_reconcileUntil = Now + ReconcileWatchSeconds;
        // A running loop reads the new deadline by itself; a second one would double the calls to
        // the store.
        if (!m_isWatchingStore) ReconcileWithStore().Forget();
    }

    async Promise ReconcileWithStore()
    {
        m_isWatchingStore = true;
        double startedAt = Now, nextTick = Now;
        bool wasReachable = IsReachable;
        // Unconsumed products keep the loop alive past the deadline, but a lost connection to the
        // store ends it.
        while (IsInitialized && (m_unconsumed.Count > 0 || Now < m_reconcileUntil))
        {
            await WaitRealSeconds(1);
            // The return of the network makes a check due at once, without waiting for the next
            // tick.
            bool isDue = IsReachable && (!wasReachable || Now >= nextTick);
            wasReachable = IsReachable;
            if (!isDue) continue;
            nextTick = Now + (Now - startedAt < ReconcileFastPhaseSeconds ? ReconcileFastTickSeconds : ReconcileSlowTickSeconds);
            // Iterates over a copy, because a delivery or a store callback may change the
            // dictionary meanwhile.
            foreach (var product in m_unconsumed.Values.ToArray()) TryConsume(product);
            await RestoreTransactionsAsync();
            // Checked after the restore, when a missing receipt shows that the store no longer
            // holds the purchase.
            foreach (var product in m_unconsumed.Values.Where(static product => !product.HasReceipt).ToArray())
            {
                m_unconsumed.Remove(product.Id);
                Log.Message($"[IAP] '{product.Id}' consumed; the SKU can be bought again.");
            }
        }

        m_isWatchingStore = false;
    }

    async Promise RestoreTransactionsAsync()
    {
        double end = Now + RestoreTimeoutSeconds;
        // The callback sets the captured deadline to 0, which ends the wait below early. If it
        // never comes, the wait ends after 5 seconds and the loop goes on.
        try { m_controller!.RestoreTransactions(_ => end = 0); }
        catch (Exception exception)
        {
            Log.Exception(exception);
            return;
        }

        await Promise.WaitUntil(() => Now >= end);
    }
}
