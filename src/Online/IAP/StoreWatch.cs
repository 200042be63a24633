using Engine.Loop;

namespace DorvoBrumo.IAP;

/// <summary>
/// Asks the store again for some time after a failure, since the purchase may have gone through all the same, and for as long as
/// it hasn't finished a purchase whose product can't be bought again before.
/// </summary>
/// <param name="deliver">Grants a transaction if that is still owed. False while it can't be granted.</param>
sealed class StoreWatch(StoreConnection connection, Func<StoreProduct, bool> deliver)
{
    const float ReconcileWatchSeconds = 600;
    const float ReconcileFastTickSeconds = 5;
    const float ReconcileSlowTickSeconds = 30;
    const float ReconcileFastPhaseSeconds = 120;
    const float RestoreTimeoutSeconds = 5;

    /// <summary>Consumables that can't be bought again until the store has finished their last purchase.</summary>
    readonly HashSet<string> m_unconsumed = [];

    bool m_isWatching;
    double m_reconcileUntil;

    static double Now => Time.SinceStart;

    public bool IsUnconsumed(string productId) => m_unconsumed.Contains(productId);

    public void NoteUnconsumed(string productId)
    {
        if (connection.Find(productId) is not { Type: ProductType.Consumable, TransactionId.Length: > 0 }) return;
        m_unconsumed.Add(productId);
        Log.Warning($"[IAP] '{productId}' is still unconsumed at the store; reconciling.");
        StartReconcile();
    }

    /// <summary>A purchase whose goods are still owed is delivered first: consuming it without a grant would lose them.</summary>
    public void TryConsume(string productId)
    {
        if (connection.Find(productId) is { HasReceipt: true } product && deliver(product)) connection.Confirm(product);
    }

    public void StartReconcile()
    {
        m_reconcileUntil = Now + ReconcileWatchSeconds;
        if (!m_isWatching) ReconcileWithStore().Forget();
    }

    async Promise ReconcileWithStore()
    {
        m_isWatching = true;
        double startedAt = Now, nextTick = Now;
        bool wasReachable = StoreConnection.IsReachable;
        while (connection.IsOpen && (m_unconsumed.Count > 0 || Now < m_reconcileUntil))
        {
            await IAPService.WaitRealSeconds(1);
            bool isReachable = StoreConnection.IsReachable, isDue = isReachable && (!wasReachable || Now >= nextTick);
            wasReachable = isReachable;
            if (!isDue) continue;
            nextTick = Now + (Now - startedAt < ReconcileFastPhaseSeconds ? ReconcileFastTickSeconds : ReconcileSlowTickSeconds);
            foreach (string id in m_unconsumed.ToArray()) TryConsume(id);
            await RestoreTransactionsAsync();
            foreach (string id in m_unconsumed.Where(id => connection.Find(id) is not { HasReceipt: true }).ToArray())
            {
                m_unconsumed.Remove(id);
                Log.Message($"[IAP] '{id}' consumed; the SKU can be bought again.");
            }
        }

        m_isWatching = false;
    }

    async Promise RestoreTransactionsAsync()
    {
        double end = Now + RestoreTimeoutSeconds;
        try { connection.Store!.RestoreTransactions(_ => end = 0); }
        catch (Exception exception)
        {
            Log.Exception(exception);
            return;
        }

        await Promise.WaitUntil(() => Now >= end);
    }
}
