using DorvoBrumo.Backend;
using DorvoBrumo.IAP;

namespace Core.Shop;

/// <summary>What can be bought once isn't sold again while its payment waits for approval.</summary>
public static class OneTimeSales
{
    /// <summary>Its buyer has only to wait for it. Each buy button says so in place of the price.</summary>
    public static bool IsAwaited(string? productId) => FindAwaited(productId) != null;

    /// <summary>Tells the player, who has tapped its button.</summary>
    public static bool TellIfAwaited(string? productId)
    {
        if (FindAwaited(productId) is not { } purchase) return false;
        PurchaseFlowController.TellOfWait(purchase.FailReason);
        return true;
    }

    static InFlightPurchase? FindAwaited(string? productId)
    {
        var awaited = string.IsNullOrEmpty(productId) ? [] : IAPService.Instance.FindAwaited();
        if (awaited.Count == 0) return null;
        if (ShopProductRegistrar.RoundOf(productId) is { } round)
            return awaited.Find(purchase => purchase.OfferInstanceId == round);
        if (IAPService.RemoveAdsSkuFamily.Contains(productId))
            return awaited.Find(static purchase => IAPService.RemoveAdsSkuFamily.Contains(purchase.ProductId));
        return awaited.Find(purchase => purchase.ProductId == productId) is { } same
            && (IsSoldOnce(productId!) || MovesOn(productId!, awaited)) ? same : null;
    }

    static bool IsSoldOnce(string productId) => (!Egos.IgnorePurchased && Egos.Document.Find(productId) is { OneTime: true })
        || !string.IsNullOrEmpty((ShopProductRegistrar.FindRow(productId) ?? ShopProductRegistrar.FindFamily(productId))
            ?.HideAfterPurchaseKey);

    /// <summary>The storefront's offer sells out, or goes on to its next step, when what is awaited has come.</summary>
    static bool MovesOn(string productId, List<InFlightPurchase> awaited)
    {
        if (BackendService.Instance.Shop?.Offers.FirstOrDefault(each => each.CurrentSku() == productId) is not { } offer) return false;
        var next = offer.WithPurchases(awaited.Count(purchase =>
            purchase.Link is { } link && link.OfferId == offer.OfferId && link.ResetKey == (offer.ResetKey ?? "")));
        return next.IsSoldOut() || next.CurrentStepIndex() != offer.CurrentStepIndex();
    }
}
