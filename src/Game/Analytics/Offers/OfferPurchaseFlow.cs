using DorvoBrumo.IAP;
using ZarederIdeve.Contracts.Communication.HubDtos;

namespace Core.Analytics.Offers;

/// <summary>All real-money purchases of offers start here, so that each attempt and its outcome are reported.</summary>
public static class OfferPurchaseFlow
{
    /// <param name="goods">What the card shows, where its seller can't know that.</param>
    /// <returns>True if the store was asked. Else the callback has been answered with false.</returns>
    public static bool Buy(
        OfferContext ctx, string? productId, Action<bool>? onComplete, int? stepNumber,
        OfferItems items, int? slotIndex, int optionsCount, OfferCustomParams? custom = null, PurchaseGoods? goods = null)
    {
        if (LocalRejection(productId) is { } reason)
        {
            RejectLocally(ctx, productId, reason, stepNumber, items, slotIndex, optionsCount, custom);
            onComplete?.Invoke(false);
            return false;
        }

        string guid = Begin(ctx, productId, stepNumber, items, slotIndex, optionsCount, placement: null, custom);
        var context = ContextFor(ctx, guid);
        context.Goods = goods;
        return IAPService.Instance.Buy(productId, context, onComplete) || GiveUp(ctx, productId, guid);
    }

    /// <summary>The same for an offer of the server's shop.</summary>
    public static bool BuyShopOffer(
        OfferContext ctx, ShopOfferDto? offer, string? storefrontKey, string? shopVersion,
        Action<bool>? onComplete, int? stepNumber,
        OfferItems items, int? slotIndex, int optionsCount, OfferCustomParams? custom = null)
    {
        string? productId = ShopOfferSurface.CurrentSku(offer) ?? offer?.OfferId;
        if (StoreRejection() is { } reason)
        {
            RejectLocally(ctx, productId, reason, stepNumber, items, slotIndex, optionsCount, custom);
            onComplete?.Invoke(false);
            return false;
        }

        string guid = Begin(ctx, productId, stepNumber, items, slotIndex, optionsCount, "shop", custom);
        return IAPService.Instance.BuyShopOffer(offer, ContextFor(ctx, guid), onComplete, storefrontKey, shopVersion)
            || GiveUp(ctx, productId, guid);
    }

    /// <summary>
    /// Reports a purchase that was rejected before the store was asked. The ledger is left alone: an earlier purchase of the same
    /// product may be pending.
    /// </summary>
    public static void RejectLocally(
        OfferContext ctx, string? productId, string reason, int? stepNumber, OfferItems items, int? slotIndex, int optionsCount,
        OfferCustomParams? custom = null)
    {
        string guid = Guid.NewGuid().ToString("N");
        OfferAnalytics.SendPurchaseClicked(ctx, guid, productId, stepNumber, items, slotIndex, optionsCount, custom);
        OfferAnalytics.SendPurchaseFailed(ctx, guid, productId, "local", reason);
    }

    /// <summary>Why the product can't be bought now; null if it can.</summary>
    public static string? LocalRejection(string? productId)
    {
        string? reason = StoreRejection();
        bool canAskForProduct = reason is null or "purchase_in_flight";
        return canAskForProduct && !IAPService.Instance.IsProductAvailable(productId) ? "product_unavailable" : reason;
    }

    public static PurchaseContext ContextFor(OfferContext ctx, string? purchaseGuid) => new()
    {
        OfferType = ctx.Type,
        OfferInstanceId = ctx.InstanceId,
        OfferId = ctx.OfferId,
        PurchaseGuid = purchaseGuid,
    };

    static string? StoreRejection()
    {
        if (!IAPService.Instance.IsInitialized) return "store_not_initialized";
        return IAPService.Instance.IsPurchaseInFlight ? "purchase_in_flight" : null;
    }

    static string Begin(
        OfferContext ctx, string? productId, int? stepNumber, OfferItems items,
        int? slotIndex, int optionsCount, string? placement, OfferCustomParams? custom)
    {
        string guid = OfferPurchaseLedger.Begin(
            ctx, productId, stepNumber, items, slotIndex, optionsCount, placement).PurchaseGuid!;
        OfferAnalytics.SendPurchaseClicked(ctx, guid, productId, stepNumber, items, slotIndex, optionsCount, custom);
        return guid;
    }

    /// <summary>
    /// Reports and forgets a purchase that the purchase service rejected. The service has already called the callback.
    /// </summary>
    static bool GiveUp(OfferContext ctx, string? productId, string guid)
    {
        OfferAnalytics.SendPurchaseFailed(ctx, guid, productId, "local", "rejected");
        OfferPurchaseLedger.Remove(guid);
        return false;
    }
}
