/*
 * Forwards calls straight to the static bridge, keeps no state and returns no result, so a button
 * press without a native interface passes silently. Each of the three purchases can be called by
 * two names that do the same thing.
 */
namespace DorvoBrumo.IAP;

/// <summary>Lets buttons call <see cref="IAPAndroidImpl"/>.</summary>
public sealed class IAPWrapper : Component
{
    [Callable]
    public void InitializeGPBL() => IAPAndroidImpl.IAPInitialize();

    [Callable]
    public void IAPPurchaseConsumable() => IAPAndroidImpl.IAPPurchaseConsumable();

    [Callable]
    public void PurchaseConsumable() => IAPAndroidImpl.IAPPurchaseConsumable();

    [Callable]
    public void IAPPurchaseNonConsumable() => IAPAndroidImpl.IAPPurchaseNonConsumable();

    [Callable]
    public void PurchaseNonConsumable() => IAPAndroidImpl.IAPPurchaseNonConsumable();

    [Callable]
    public void IAPPurchaseSubscription() => IAPAndroidImpl.IAPPurchaseSubscription();

    [Callable]
    public void PurchaseSubscription() => IAPAndroidImpl.IAPPurchaseSubscription();
}
