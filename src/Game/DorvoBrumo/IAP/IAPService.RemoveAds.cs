using DorvoBrumo.Ads;
using Engine.Device;

namespace DorvoBrumo.IAP;

/// <summary>The one product that is owned permanently. It has several ids, so that the server can choose among prices.</summary>
public sealed partial class IAPService
{
    public const float RemoveAdsPriceUsd = 7.99f;

    const string DefaultRemoveAdsId = "removeads";
    const string RemoveAdsTitleKey = "title.RemoveAds";

    /// <summary>Pairs of player and product that were reported in this run.</summary>
    readonly HashSet<string> m_entitlementAttachAttempts = [];

    public static IReadOnlyList<string> RemoveAdsSkuFamily { get; } =
        [DefaultRemoveAdsId, DefaultRemoveAdsId + "_01", DefaultRemoveAdsId + "_02"];

    public static string RemoveAdsProductId => ResolveProductId("removeads", DefaultRemoveAdsId, RemoveAdsSkuFamily);

    /// <summary>Runs the ad script, so don't call it every frame.</summary>
    public bool RemoveAdsOwned => AppLovinMaxService.Instance.AdsRemovedPermanently;

    /// <summary>If it is null or returns false, the ad service is called directly.</summary>
    public Func<PurchaseDelivery, bool>? RemoveAdsGranter { get; set; }

    /// <summary>The id that the settings name for the context, if it is allowed and the store sells it.</summary>
    public static string ResolveProductId(string context, string defaultId, IReadOnlyList<string>? allowedIds)
    {
        string? id = Config.Get($"iap_product_{context}_android", "");
        if (string.IsNullOrWhiteSpace(id)) id = Config.Get($"iap_product_{context}", "");
        id = id?.Trim();
        if (string.IsNullOrEmpty(id) || id == defaultId) return defaultId;
        if (allowedIds?.Contains(id) != true) return Refuse("is not in the compiled allowlist");
        if (!Instance.IsInitialized) return defaultId;
        return Instance.IsProductAvailable(id) ? id : Refuse("unknown or unavailable");

        string Refuse(string problem)
        {
            Log.Warning($"[IAP] Remote product '{id}' (context '{context}') {problem}; using default '{defaultId}'.");
            return defaultId;
        }
    }

    /// <summary>The store restores owned products by itself when it connects, so no request is needed.</summary>
    public void RestorePurchases(Action<bool>? onComplete)
    {
        if (IsInitialized) m_pending = null;
        onComplete?.Invoke(IsInitialized);
        TryInitialize("restore attempt");
    }

    /// <summary>Gives the server a record of an owned removal of ads that the account lacks, as after a new install.</summary>
    public void AttachOwnedRemoveAdsEntitlement()
    {
        if (Backend.HasEntitlement("no_ads") || string.IsNullOrEmpty(Backend.PlayerId)) return;
        string playerId = Backend.PlayerId;
        foreach (string id in RemoveAdsSkuFamily)
        {
            if (Find(id) is not { HasReceipt: true } product || !m_entitlementAttachAttempts.Add($"{playerId}:{id}")) continue;
            string? marker = product.TransactionId is { Length: > 0 } transaction
                ? $"iap_attach_filed:{playerId}:{transaction}"
                : null;
            if (marker != null && Preferences.GetInt(marker) == 1) continue;
            try
            {
                CreateIAPRecord(product, NewId(), null);
                if (marker == null) continue;
                Preferences.SetInt(marker, 1);
                Preferences.Save();
            }
            catch (Exception exception) { Log.Exception(exception); }
        }
    }

    void ReapplyOwnedRemoveAds()
    {
        if (RemoveAdsSkuFamily.FirstOrDefault(IsOwned) is not { } id) return;
        Log.Message($"[IAP] Re-applying remove-ads entitlement from owned SKU '{id}' after reinstall/restore.");
        GrantRemoveAds(PurchaseDelivery.Replay(id));
    }

    void GrantRemoveAds(PurchaseDelivery delivery)
    {
        Log.Message($"[IAP] Granting remove-ads entitlement from owned SKU '{delivery.ProductId}' ({delivery.Origin}).");
        try
        {
            if (RemoveAdsGranter?.Invoke(delivery) == true) return;
        }
        catch (Exception exception) { Log.Exception(exception); }

        AppLovinMaxService.Instance.SetAdsRemoved();
    }
}
