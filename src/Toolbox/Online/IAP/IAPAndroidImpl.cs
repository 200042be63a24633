namespace DorvoBrumo.IAP;

/// <summary>The bridge to a phone's native purchase interface; without one it does nothing. The shop doesn't use it.</summary>
public static class IAPAndroidImpl
{
    public static void IAPInitialize() => NativePlugins.Purchases?.Initialize();

    public static void IAPPurchaseConsumable() => NativePlugins.Purchases?.PurchaseConsumable();

    public static void IAPPurchaseNonConsumable() => NativePlugins.Purchases?.PurchaseNonConsumable();

    public static void IAPPurchaseSubscription() => NativePlugins.Purchases?.PurchaseSubscription();
}
