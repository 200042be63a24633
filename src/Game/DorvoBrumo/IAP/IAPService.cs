using ZarederIdeve.Contracts.Entities.IAP;
using ZarederIdeve.Contracts.Communication.HubDtos;

namespace DorvoBrumo.IAP;

/// <summary>The way to the store in which players pay with money. There is none yet, so every purchase is refused.</summary>
public class IAPService : Service<IAPService>
{
    /// <summary>Before the purchase's callback is answered with false.</summary>
    public event Action<PurchaseFailure>? PurchaseFailedDetailed;

    /// <summary>After the product's rewards have been granted.</summary>
    public event Action<PurchaseDelivery>? Delivered;

    /// <summary>With the product's id, after its rewards have been granted.</summary>
    public event Action<string>? Purchased;

    /// <summary>The store has answered for the first time.</summary>
    public event Action? Initialized;

    /// <summary>The store has accepted further products.</summary>
    public event Action? ProductsChanged;

    /// <summary>The store is there; not to be mixed up with that of all services.</summary>
    public new virtual bool IsInitialized => false;

    public virtual bool IsPurchaseInFlight => false;

    /// <summary>The late answer to a purchase that was left pending is being handed over.</summary>
    public virtual bool IsDeliveringDeferredVerdict => false;

    public virtual bool HasEverPurchased => false;

    public virtual bool HasPurchased(string? productId) => false;

    public virtual bool IsProductAvailable(string? productId) => false;

    /// <summary>In the player's currency; empty while the store doesn't know the product.</summary>
    public virtual string GetPriceString(string? productId) => "";

    /// <param name="onOwned">Grants the product when the store delivers it.</param>
    public virtual void RegisterProduct(
        string productId, bool consumable, Action<PurchaseDelivery>? onOwned,
        string? productTitle, float priceUSD, List<IAPReward>? rewards)
    { }

    /// <summary>Asks the store for products that were registered late.</summary>
    public virtual void EnsureProducts(IEnumerable<string>? productIds) { }

    /// <returns>True if the store was asked. Else the callback has been answered with false.</returns>
    public virtual bool Buy(string? productId, PurchaseContext? context, Action<bool>? onComplete) => Refuse(onComplete);

    /// <inheritdoc cref="Buy"/>
    public virtual bool BuyShopOffer(
        ShopOfferDto? offer, PurchaseContext? context, Action<bool>? onComplete, string? storefrontKey, string? shopVersion) =>
            Refuse(onComplete);

    /// <summary>Asks the store for what the player has bought for good.</summary>
    public virtual void RestorePurchases(Action<bool>? onComplete) => Refuse(onComplete);

    protected void ReportFailure(PurchaseFailure failure) => PurchaseFailedDetailed?.Invoke(failure);

    protected void ReportDelivery(PurchaseDelivery delivery) => Delivered?.Invoke(delivery);

    protected void ReportPurchased(string productId) => Purchased?.Invoke(productId);

    protected void ReportInitialized() => Initialized?.Invoke();

    protected void ReportProductsChanged() => ProductsChanged?.Invoke();

    static bool Refuse(Action<bool>? onComplete)
    {
        onComplete?.Invoke(false);
        return false;
    }
}
