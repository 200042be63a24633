namespace DorvoBrumo.IAP;

/// <summary>Holds deliveries back while the save that they would go into is about to be replaced.</summary>
/// <param name="deliver">Delivers a purchase, and finishes it at the store.</param>
sealed class HeldBackDeliveries(Action<StoreProduct> deliver)
{
    const float DrainIntervalSeconds = 5;

    readonly List<StoreProduct> m_deferred = [];
    bool m_draining;
    float m_drainTimer;

    /// <returns>True if the delivery has to wait.</returns>
    public bool TryHoldBack(StoreProduct product)
    {
        if (m_deferred.Exists(held => held.TransactionId == product.TransactionId)) return true;
        if (!IAPService.DeliveryBlocked) return false;
        m_deferred.Add(product);
        return true;
    }

    public void DeliverWhenDue(float deltaTime)
    {
        if (m_deferred.Count == 0 || IAPService.DeliveryBlocked || (m_drainTimer -= deltaTime) > 0) return;
        m_drainTimer = DrainIntervalSeconds;
        Deliver();
    }

    public void Deliver()
    {
        if (m_draining) return;
        m_draining = true;
        try
        {
            while (m_deferred.Count > 0 && !IAPService.DeliveryBlocked)
            {
                deliver(m_deferred[0]);
                m_deferred.RemoveAt(0);
            }
        }
        finally { m_draining = false; }
    }
}
