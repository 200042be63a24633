namespace DorvoBrumo.IAP;

/// <summary>
/// Receives the callbacks of an <see cref="IStore"/>. Each names its own purchase: several of one product can be open, also of
/// different accounts.
/// </summary>
public interface IStoreListener
{
    void OnInitialized();

    void OnInitializeFailed(InitializationFailureReason reason, string? message);

    /// <summary>The product has been paid for. It may be reported more than once.</summary>
    PurchaseProcessingResult ProcessPurchase(StoreProduct product);

    /// <summary>Also for a payment that has waited for approval, and was declined.</summary>
    void OnPurchaseFailed(StoreProduct? product, string? reason);

    /// <summary>The payment waits for somebody's approval, and may arrive much later.</summary>
    void OnPurchaseDeferred(StoreProduct product);
}
