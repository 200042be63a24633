using DorvoBrumo.Ads;
using DorvoBrumo.Backend;
using DorvoBrumo.Backend.Save;
using Engine.Device;

namespace DorvoBrumo.IAP;

/// <summary>The one product that is owned permanently. It has several ids, so that the server can choose among prices.</summary>
sealed class RemoveAdsProduct(StoreConnection store, PurchaseUploads uploads)
{
    public const float PriceUsd = 7.99f;
    public const string TitleKey = "title.RemoveAds";
    public const string DefaultId = "removeads";

    /// <summary>Pairs of player and product that were reported in this run.</summary>
    readonly HashSet<string> m_entitlementAttachAttempts = [];

    public static IReadOnlyList<string> SkuFamily { get; } = [DefaultId, DefaultId + "_01", DefaultId + "_02"];

    /// <summary>If it is null or returns false, the ad service is called directly.</summary>
    public Func<PurchaseDelivery, bool>? Granter { get; set; }

    /// <summary>Gives the server a record of an owned removal of ads that the account lacks, as after a new install.</summary>
    public void AttachOwnedEntitlement()
    {
        string playerId = PlayerSaveOwner.Id;
        if (BackendService.Instance.HasEntitlement("no_ads") || playerId.Length == 0) return;
        foreach (string id in SkuFamily)
        {
            if (store.Find(id) is not { HasReceipt: true } product) continue;
            if (!m_entitlementAttachAttempts.Add($"{playerId}:{id}")) continue;
            string? marker = product.TransactionId is { Length: > 0 } transaction
                ? $"iap_attach_filed:{playerId}:{transaction}"
                : null;
            if (marker != null && Preferences.GetInt(marker) == 1) continue;
            try
            {
                string guid = product.PurchaseId ?? Guid.NewGuid().ToString("N");
                uploads.Add(new PurchaseOrder(product, wasDelivered: true) { PurchaseGuid = guid });
                if (marker == null) continue;
                Preferences.SetInt(marker, 1);
                Preferences.Save();
            }
            catch (Exception exception) { Log.Exception(exception); }
        }
    }

    public void ReapplyOwned()
    {
        if (SkuFamily.FirstOrDefault(id => store.Find(id) is { HasReceipt: true }) is not { } id) return;
        Log.Message($"[IAP] Re-applying remove-ads entitlement from owned SKU '{id}' after reinstall/restore.");
        Grant(PurchaseDelivery.Replay(id));
    }

    public void Grant(PurchaseDelivery delivery)
    {
        Log.Message($"[IAP] Granting remove-ads entitlement from owned SKU '{delivery.ProductId}' ({delivery.Origin}).");
        try
        {
            if (Granter?.Invoke(delivery) == true) return;
        }
        catch (Exception exception) { Log.Exception(exception); }

        AppLovinMaxService.Instance.SetAdsRemoved();
    }
}
