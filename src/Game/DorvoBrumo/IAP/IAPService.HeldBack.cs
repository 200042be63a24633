/*
 * Queues deliveries that arrive while the save is about to be replaced, and hands them to
 * TryDeliver in order of arrival once nothing blocks them. Both the timer and a reconcile empty
 * the queue through ProcessDeferred.
 */
namespace DorvoBrumo.IAP;

/// <summary>Holds deliveries back while the save that they would go into is about to be replaced.</summary>
public sealed partial class IAPService
{
    const float DrainIntervalSeconds = 5;

    readonly List<PendingDelivery> m_deferred = [];
    bool m_draining;
    float m_drainTimer;

    public static bool DeliveryBlocked =>
        Backend.SwitchInProgress || CloudSave.IsResetPending || (CloudSave.IsSwitchResetPending && Backend.IsConnected);

    bool Deferred(StoreProduct product)
    {
        // A held transaction stays held after the block ends, until the drain has dealt with it.
        if (m_deferred.Exists(held => held.Tx == product.TransactionId)) return true;
        if (!DeliveryBlocked) return false;
        m_deferred.Add(new PendingDelivery(product, product.TransactionId));
        return true;
    }

    void DrainDeferredWhenDue()
    {
        // The timer runs only while something is held and nothing blocks. It starts at 0, so the
        // first drain is immediate.
        if (m_deferred.Count == 0 || DeliveryBlocked || (m_drainTimer -= DeltaTime) > 0) return;
        m_drainTimer = DrainIntervalSeconds;
        ProcessDeferred();
    }

    void ProcessDeferred()
    {
        if (m_draining) return;
        m_draining = true;
        try
        {
            while (m_deferred.Count > 0 && !DeliveryBlocked)
            {
                var (product, transaction) = m_deferred[0];
                // Delivers only if the product still carries the transaction that was held; the
                // entry leaves the queue either way.
                if (product.TransactionId == transaction
                    && TryDeliver(product, isPendingOne: true) == PurchaseProcessingResult.Complete)
                    Confirm(product);
                m_deferred.RemoveAt(0);
            }
        }
        finally { m_draining = false; }
    }

    sealed record PendingDelivery(StoreProduct Product, string? Tx);
}
