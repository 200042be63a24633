using Core.Shop;
using Core.Shop.Data;
using DorvoBrumo.IAP;

namespace Core.LiveOps.ProgressOffer;

/// <summary>
/// The purchase pays nothing by itself: it activates an offer, which is the next one if it comes too late for this.
/// </summary>
public sealed partial class ProgressOfferService
{
    const int RememberedDeliveries = 8;

    readonly SavedState<ProgressOfferPurchases> m_purchases = new("progress_offer_purchases", LogTag);

    public static bool IsPayer => IAPService.Instance.HasEverPurchased;

    public bool ActiveVariantIsPayer => State.HasEvent ? State.PayerVariant : IsPayer;

    public bool Purchased => State.Purchased;

    /// <summary>Empty if the catalogue has no row for the offer.</summary>
    public string ProductId
    {
        get
        {
            var rows = ShopProductRegistrar.RowsOf(ShopOfferKind.Progress);
            return (rows.Find(row => row.ShowToPayersOnly == ActiveVariantIsPayer) ?? rows.FirstOrDefault())?.ProductId ?? "";
        }
    }

    public void OnPurchaseGranted(PurchaseDelivery delivery)
    {
        if (!RememberDelivery(delivery)) return;

        // An offer that is over is still worth buying if it has stages to pay; a tick would clear it.
        if (IsEnded && !Purchased && GetClaimableStages().Count > 0)
        {
            Activate(delivery);
            return;
        }

        Tick();
        if (HasActiveEvent && !Purchased)
        {
            Activate(delivery);
            return;
        }

        if (!delivery.IsRestore) ReportRefused(delivery, Purchased ? "already_purchased" : "no_active_instance");
        if (delivery.IsSimulated || delivery.Origin == PurchaseOrigin.Restore || delivery.GrantId == null) return;
        m_purchases.Value.Kept.Add(delivery);
        m_purchases.Save();
    }

    /// <returns>False for a repeated delivery.</returns>
    bool RememberDelivery(PurchaseDelivery delivery)
    {
        if (delivery.GrantId == null) return true;
        var known = m_purchases.Value.GrantIds;
        if (known.Contains(delivery.GrantId)) return false;
        known.Add(delivery.GrantId);
        if (known.Count > RememberedDeliveries) known.RemoveAt(0);
        m_purchases.Save();
        return true;
    }

    void UseKeptPurchase()
    {
        if (m_purchases.Value.Kept is not [{ } delivery, ..]) return;
        using var step = GlobalSave.BeginStep();
        m_purchases.Value.Kept.RemoveAt(0);
        m_purchases.Save();
        Activate(delivery);
    }

    void Activate(PurchaseDelivery delivery)
    {
        (State.Purchased, State.PurchaseGuid) = (true, delivery.PurchaseGuid);
        State.PurchasedProductId = string.IsNullOrEmpty(delivery.ProductId) ? ProductId : delivery.ProductId;
        Save();
        ReportPurchased(delivery);
        RaiseChanged();
    }
}
