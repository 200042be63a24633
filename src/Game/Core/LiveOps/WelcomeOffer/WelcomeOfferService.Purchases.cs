/*
 * Marks the offer as bought once a purchase is granted, and keeps its rewards ready for the
 * results popup. OnPurchaseGranted either records the purchase, reports it and settles the offer,
 * or hands it to Refuse. Nothing here adds rewards to the player's balance.
 */
using Core.Analytics.Offers;
using Core.Economy;
using Core.Shop.Data;
using DorvoBrumo.IAP;

namespace Core.LiveOps.WelcomeOffer;

/// <summary>Records the purchase and names its package. The shop pays it, or the catalogue's row once the offer is gone.</summary>
public sealed partial class WelcomeOfferService
{
    public bool Purchased => State.Purchased;

    /// <summary>
    /// A running offer keeps the product it started with, even if the settings change meanwhile.
    /// </summary>
    public string ProductId => State.HasEvent ? State.ProductId : WelcomeOfferConfig.Settings.ProductId;

    public OfferItems AnalyticsItems => OfferItems.FromShopRewards(GetOfferRewards());

    /// <summary>Paid, and not yet shown. A restart forgets them.</summary>
    public IReadOnlyList<Reward> PendingRevealRewards { get; private set; } = [];

    public bool HasPendingRevealRewards => PendingRevealRewards.Count > 0;

    public IReadOnlyList<ShopReward> GetOfferRewards() => State.Rewards ?? WelcomeOfferConfig.Settings.Rewards;

    /// <summary>
    /// Null unless the product is the state's own and it has rewards stored; the caller then has to
    /// find the package elsewhere.
    /// </summary>
    public IEnumerable<ShopReward>? FindPinnedPackage(string productId) =>
        State.ProductId == productId && State.Rewards is { Count: > 0 } ? State.Rewards : null;

    /// <returns>Whether it was recorded.</returns>
    public bool OnPurchaseGranted(PurchaseDelivery delivery)
    {
        // Brings the offer's state up to date before it is judged.
        Tick();
        if (!State.HasEvent || Purchased)
        {
            Refuse(delivery);
            return false;
        }

        (State.Purchased, State.PurchaseGuid, State.PurchaseGrantId) = (true, delivery.PurchaseGuid, delivery.GrantId);
        // Filled before the change is announced below, so listeners already find the rewards to
        // show.
        PendingRevealRewards = Reward.Aggregate(GetOfferRewards());
        Save();
        OfferAnalytics.SendPurchased(AnalyticsContext, delivery, null, AnalyticsItems);
        // An offer that was settled before the purchase arrived isn't settled again; listeners are
        // just told of the change.
        if (State.Settled) RaiseChanged();
        else SettleEvent(expired: false);
        return true;
    }

    public void ConsumePendingRevealRewards()
    {
        if (!HasPendingRevealRewards) return;
        PendingRevealRewards = [];
        RaiseChanged();
    }

    void Refuse(PurchaseDelivery delivery)
    {
        if (!State.HasEvent) Log.Warning($"{LogTag} purchase granted with no live offer — completion not recorded.");
        // A restored purchase isn't reported as a failed one.
        if (delivery.IsRestore) return;
        string offerId = WelcomeOfferSettings.NonBlank(delivery.ProductId) ?? ProductId;
        OfferAnalytics.SendPurchaseFailed(AnalyticsContext.WithOfferId(offerId), delivery.PurchaseGuid, offerId, "validation",
            State.HasEvent ? "already_purchased" : "no_active_instance");
    }
}
