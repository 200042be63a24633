using Core.Analytics.Offers;
using Core.Events;
using Core.UI;
using DorvoBrumo.IAP;
using Engine.UI.Widgets;

namespace Core.Shop;

/// <summary>Sells the removal of the ads between levels.</summary>
public sealed class RemoveAdsPopup : Popup
{
    public const string OfferType = "no_ads_offer";

    [Authored] Button m_actionButton = null!;
    [Authored] StorePrice m_price = null!;
    [Authored] float m_fallbackPriceUSD = RemoveAdsProduct.PriceUsd;

    OfferContext m_offer;
    bool m_isBuying;

    public static OfferContext CurrentOffer() =>
        new(OfferType, NoAdsOfferSurface.EnsureInstanceId(), IAPService.RemoveAdsProductId);

    public override void OnCreate() => m_actionButton.Clicked.Add(OnActionButtonClicked);

    protected override void OnOpen()
    {
        m_isBuying = false;
        IAPService.Instance.Initialized += Refresh;
        IAPService.Instance.Purchased += OnPurchased;
        Refresh();
        OfferAnalytics.SendViewOpen(m_offer, "main");
        OfferAnalytics.SendShown(m_offer, "popup", "manual", null, 1);
    }

    protected override void OnClosed()
    {
        OfferAnalytics.SendViewClose(m_offer, "main");
        IAPService.Instance.Initialized -= Refresh;
        IAPService.Instance.Purchased -= OnPurchased;
    }

    void Refresh()
    {
        m_offer = CurrentOffer();
        m_actionButton.Interactable = IAPService.Instance.IsProductAvailable(m_offer.OfferId);
        m_price.Show(m_offer.OfferId, m_fallbackPriceUSD);
    }

    void OnActionButtonClicked()
    {
        if (m_isBuying) return;
        m_isBuying = true;
        OfferPurchaseFlow.Buy(m_offer, m_offer.OfferId, OnPurchaseComplete, null, OfferItems.Single("no_ads", 1), null, 1);
    }

    /// <summary>Also handles a deferred payment, which has no purchase call waiting for it.</summary>
    void OnPurchased(string productId)
    {
        if (productId == m_offer.OfferId && !m_isBuying && !IsClosing) OnPurchaseComplete(true);
    }

    void OnPurchaseComplete(bool success)
    {
        if (UIController.Instance == null) return;
        if (!success)
        {
            UIController.Instance.ShowPurchaseFailedUI(true);
            m_isBuying = false;
            return;
        }

        Service.EventManager.SendEvent(new RemoveAdsPurchasedEvent());
        Close();
    }
}
