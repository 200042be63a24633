namespace DorvoBrumo.IAP;

/// <summary>The platform's store. All its answers come on the main thread, and never synchronously.</summary>
public interface IStore
{
    /// <summary>The store's purchase dialog is on the screen.</summary>
    bool IsWaitingForPlayer { get; }

    /// <summary>
    /// The listener is called at most once. Afterwards the store reports every purchase that was paid and not finished.
    /// </summary>
    void Initialize(IStoreListener listener, IReadOnlyCollection<ProductDefinition> products);

    StoreProduct? Find(string productId);

    /// <param name="onFailure">Takes the store's reason and a message.</param>
    void FetchAdditionalProducts(
        IReadOnlyCollection<ProductDefinition> products, Action onSuccess, Action<string, string> onFailure);

    /// <summary>
    /// Ends in a purchase, a failure or a deferral, which bring the purchase's id and its buyer back. A permanent product is never
    /// paid twice: while its payment waits, it is refused with <see cref="IAPService.DuplicateTransactionReason"/>.
    /// </summary>
    /// <param name="buyer">The account that is played; empty before the first sign-in.</param>
    void InitiatePurchase(StoreProduct product, string purchaseId, string buyer);

    /// <summary>Finishes the transaction. A consumable loses its receipt and can be bought again.</summary>
    void ConfirmPendingPurchase(StoreProduct product);

    /// <summary>Reports the unfinished purchases again. The callback may never come.</summary>
    void RestoreTransactions(Action<bool> onComplete);
}
