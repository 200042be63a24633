using Core.Analytics.Offers;
using Core.Economy;
using Core.Gameplay;
using Core.Shop.Data;
using DorvoBrumo.IAP;
using DorvoBrumo.Retention;

namespace Core.Shop;

/// <summary>Registers the offers' products with the store, and grants them on delivery.</summary>
public static partial class Egos
{
    static readonly HashSet<string> s_registered = [];

    /// <summary>Every offer that was ever seen, so that a delivery still pays after its offer has left the document.</summary>
    static readonly Dictionary<string, EgoDto> s_known = [];

    /// <summary>Called while the purchase service is being created.</summary>
    /// <returns>The ids of the offers' products.</returns>
    public static HashSet<string> RegisterProducts(IAPService? iap)
    {
        s_registered.Clear();
        return RegisterNewProducts(iap, fetch: false);
    }

    /// <summary>The bundle, and the moves that the offer's page has parked if the attempt still runs.</summary>
    /// <exception cref="InvalidOperationException">
    /// No offer sells it. It then counts as not delivered, and is tried again.
    /// </exception>
    public static void Grant(PurchaseDelivery delivery)
    {
        string sku = delivery.ProductId ?? "";
        ShopPurchaseFlags.MarkPurchased(FlagOf(sku));
        var offer = Document.Find(sku) ?? s_known.GetValueOrDefault(sku) ?? Builtin.Find(sku);
        if (offer != null) Pay(offer, delivery);
        else if (!ShopProductRegistrar.TryGrantCatalogueRow(delivery))
            throw new InvalidOperationException(
                $"[EGO] '{sku}' was delivered but no document, builtin or manifest entry names it — nothing granted.");
    }

    static void Pay(EgoDto offer, PurchaseDelivery delivery)
    {
        var rewards = offer.ResolveRewards();
        int parked = LevelEndOfferMoves.Take();
        int moves = string.IsNullOrEmpty(LevelController.SessionId) ? 0 : parked;
        if (moves > 0) rewards.Add(new Reward(GameResourceType.Moves, moves));

        var transaction = ShopProductRegistrar.TransactionFor(offer.Sku, delivery);
        if (OfferPurchaseLedger.TryGetByGuid(delivery.PurchaseGuid, out var purchase))
        {
            if (!string.IsNullOrEmpty(purchase.GameGuid)) transaction.WithGameGuid(purchase.GameGuid);
            OfferPurchaseLedger.SetGrantedItems(delivery.PurchaseGuid, OfferItems.FromRewards(rewards));
        }

        EconomyService.Instance.Grant(rewards, transaction);
        if (!delivery.IsRestore) RetentionAnalyticsService.SendMarkerOnce(RetentionAnalyticsService.MarkerLevelEndOffer);
        Log.Message($"[EGO] Granted '{offer.Sku}' ({delivery.Origin}): {rewards.Count} reward(s), moves={moves}.");
    }

    static HashSet<string> RegisterNewProducts(IAPService? iap, bool fetch)
    {
        HashSet<string> all = [];
        if (iap == null) return all;
        List<string> added = [];
        foreach (var offer in Document.Offers.Where(static offer => offer.IsValid))
        {
            all.Add(offer.Sku);
            s_known[offer.Sku] = offer;
            if (!s_registered.Add(offer.Sku)) continue;
            string title = offer.Title.Length > 0 ? offer.Title : offer.Sku;
            iap.RegisterProduct(offer.Sku, consumable: true, Grant, title, offer.PriceUsd, offer.RecordRewards());
            added.Add(offer.Sku);
        }

        if (fetch && added.Count > 0) iap.EnsureProducts(added);
        return all;
    }
}
