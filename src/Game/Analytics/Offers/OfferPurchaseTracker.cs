using System.Diagnostics.CodeAnalysis;
using DorvoBrumo.IAP;

namespace Core.Analytics.Offers;

/// <summary>Listens to the store's results and completes the matching pending purchases.</summary>
public static class OfferPurchaseTracker
{
    /// <summary>The offer by which each product was last bought, until it is read.</summary>
    static readonly Dictionary<string, OfferContext> s_lastGrantedByProduct = [];

    static bool s_installed;

    /// <summary>Call once per run.</summary>
    public static void Install(IAPService iap)
    {
        if (s_installed) return;
        s_installed = true;
        iap.PurchaseFailedDetailed += OnPurchaseFailed;
        iap.Delivered += OnDelivered;
        OfferPurchaseLedger.PruneExpired();
    }

    public static void OnPurchaseFailed(PurchaseFailure? failure)
    {
        if (failure == null || !TryFind(failure.PurchaseGuid, failure.ProductId, out var entry)) return;
        OfferAnalytics.SendPurchaseFailed(entry.Context, entry.PurchaseGuid, entry.ProductId, "store", failure.Reason);
        OfferPurchaseLedger.Remove(entry.PurchaseGuid);
    }

    public static void OnDelivered(PurchaseDelivery? delivery)
    {
        if (delivery == null || !TryFind(delivery.PurchaseGuid, delivery.ProductId, out var entry)) return;
        if (!delivery.IsRestore && OfferTypes.IsShopSide(entry.OfferType))
        {
            OfferAnalytics.SendPurchased(entry.Context, delivery, entry.StepNumber, entry.Items);
            if (delivery.ProductId != null) s_lastGrantedByProduct[delivery.ProductId] = entry.Context;
        }

        OfferPurchaseLedger.Remove(entry.PurchaseGuid);
    }

    /// <summary>True once for each purchase.</summary>
    public static bool TryTakeLastGranted(string? productId, out OfferContext ctx)
    {
        ctx = default;
        return !string.IsNullOrEmpty(productId) && s_lastGrantedByProduct.Remove(productId, out ctx);
    }

    /// <summary>Falls back to the product id: after a second tap the store may still answer the first attempt.</summary>
    static bool TryFind(string? purchaseGuid, string? productId, [NotNullWhen(true)] out OfferPendingPurchase? entry) =>
        OfferPurchaseLedger.TryGetByGuid(purchaseGuid, out entry) || OfferPurchaseLedger.TryGetByProduct(productId, out entry);
}

public static class OfferTypes
{
    /// <summary>Sold by the shop itself; all others belong to events that grant and report by themselves.</summary>
    public static bool IsShopSide(string? offerType) => offerType is "special_offer" or "level_end_offer" or "no_ads_offer";
}
