namespace DorvoBrumo.IAP;

/// <summary>Receives the callbacks of an <see cref="IStore"/>.</summary>
public interface IStoreListener
{
    void OnInitialized();

    void OnInitializeFailed(InitializationFailureReason reason, string? message);

    /// <summary>The product has been paid for. It may be reported more than once.</summary>
    PurchaseProcessingResult ProcessPurchase(StoreProduct product);

    void OnPurchaseFailed(StoreProduct? product, string? reason);

    /// <summary>The payment waits for somebody's approval, and may arrive much later.</summary>
    void OnPurchaseDeferred(StoreProduct product);
}
