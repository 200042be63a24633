using Core.Shop;
using DorvoBrumo.Backend;
using DorvoBrumo.IAP;
using Engine.Device;

namespace Core.Options;

/// <summary>The store, the history of purchases and the shop's free video.</summary>
sealed class ShopOptions : DebugOptions
{
    const string PurchaseHistoryCategory = "Purchase History", ShopCategory = "Shop", ShopAdOfferCategory = "Shop Ad Offer";
    const string SpecialOfferProductId = "bundle1";

    [Option(PurchaseHistoryCategory)]
    public string Purchase_History_Signed_In_Player => BackendService.Instance.Player?.Id ?? "(not connected)";

    [Option(PurchaseHistoryCategory)] public string Purchase_History_Owner => IAPService.Instance.History.DebugHistoryOwner;

    [Option(PurchaseHistoryCategory)] public bool Purchase_History_Is_Payer => Purchase_History_Count > 0;

    [Option(PurchaseHistoryCategory)]
    public int Purchase_History_Count => IAPService.Instance.History.PurchaseCount;

    [Option(PurchaseHistoryCategory)]
    public string Purchase_History_Products => IAPService.Instance.History.DebugPurchaseHistoryProducts;

    [Option(PurchaseHistoryCategory)]
    public string Purchase_History_Latest => IAPService.Instance.History.DebugPurchaseHistoryLatest;

    [Option(PurchaseHistoryCategory)]
    public string Purchase_History_Last_Sync => IAPService.Instance.History.DebugLastHistorySync;

    [Option(ShopCategory)] public void Buy_Special_Offer() => IAPService.Instance.Buy(SpecialOfferProductId, null);

    [Option(ShopCategory)]
    public StoreInitFailureOption Store_Init_Failure
    {
        get => (StoreInitFailureOption)Preferences.GetInt(IAPService.DebugInitFailureKey);
        set
        {
            Preferences.SetInt(IAPService.DebugInitFailureKey, (int)value);
            Preferences.Save();
        }
    }

    [Option(ShopCategory)] public string Store_Init_State => IAPService.Instance.DebugInitState;

    [Option(ShopCategory)] public void Retry_Store_Init_Now() => IAPService.Instance.DebugRetryStoreInit();

    [Option(ShopCategory)]
    public void Grant_Special_Offer_NoStore()
    {
        if (!ShopProductRegistrar.TryGrantCatalogueRow(PurchaseDelivery.Simulated(SpecialOfferProductId)))
            Warn($"'{SpecialOfferProductId}' was not found in the shop catalogue.");
    }

    [Option(ShopAdOfferCategory)] public bool Shop_Ad_Offer_Visible => ShopAdOffer.IsVisible;

    [Option(ShopAdOfferCategory)] public bool Shop_Ad_Offer_Ready => ShopAdOffer.IsReady;

    [Option(ShopAdOfferCategory)] public void Reset_Shop_Ad_Offer_Cooldown() => ShopAdOffer.DebugResetCooldown();
}
