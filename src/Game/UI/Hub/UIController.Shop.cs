using Core.Events;
using Core.Gameplay;
using Core.Shop;
using Core.UI;
using DorvoBrumo.Ads;
using DorvoBrumo.Backend;
using DorvoBrumo.IAP;

namespace Core;

/// <summary>The shop and what comes of a purchase.</summary>
public sealed partial class UIController
{
    /// <summary>The present visit to the shop has been counted.</summary>
    bool m_shopOpenCommitted;

    /// <summary>A page of the menu, which a swipe uncovers before the player has decided to go there.</summary>
    public ScreenSlot ShopUI { get; } = new("features/shop/ShopPage", ScreenLayer.Pages);

    public ScreenSlot PurchaseCompletedUI { get; } = new("features/shop/PurchaseCompleted", ScreenLayer.Results);

    public ScreenSlot PurchaseFailedUI { get; } = new("features/shop/PurchaseFailed", ScreenLayer.Results);

    public ScreenSlot PurchaseProgress { get; } = new("features/hub/Progress", ScreenLayer.Overlays) { Blocks = false };

    public ScreenSlot RemoveAdsPopup { get; } = new("features/shop/RemoveAds");

    /// <param name="commit">False while a swipe may still turn back; see <see cref="CommitShopOpen"/>.</param>
    public void ShowShopUI(bool show, ShopOpenSource openSource = ShopOpenSource.MainMenu, bool commit = true)
    {
        if (show) OpenShop(openSource, commit);
        else CloseShop();
    }

    /// <summary>Counts the visit, once between opening and closing.</summary>
    public void CommitShopOpen(ShopOpenSource openSource)
    {
        var page = ShopUI.Existing;
        if (m_shopOpenCommitted || page == null) return;
        m_shopOpenCommitted = true;
        TalvenAnalytics.SendEvent(new ShopOpenAnalyticsEvent(openSource, ShopController.StorefrontToRender()));
        AppLovinMaxService.TrackGameEvent("game_shop_enter");
        MonetizationCounters.BumpShopOpen();
        if (page.TryGet(out ShopController? shop)) shop.CommitOpening();
    }

    /// <summary>The late refusal of a purchase that the player has long left behind isn't shown.</summary>
    public void ShowPurchaseFailedUI(bool show)
    {
        if (show && IAPService.Instance.IsDeliveringDeferredVerdict) return;
        if (show) PurchaseCompletedUI.CloseAtOnce(); // what it had to reveal waits until it is gone
        PurchaseFailedUI.Show(show);
    }

    public void ShowPurchaseCompletedUI(bool show)
    {
        if (show) PurchaseFailedUI.Close();
        PurchaseCompletedUI.Show(show);
    }

    void OpenShop(ShopOpenSource openSource, bool commit)
    {
        var page = ShopUI.Ensure();
        if (page == null) return;

        // Opened by a popup that lacks coins, it lies over that popup.
        var layer = LayerRoot(openSource == ShopOpenSource.MainMenu ? ScreenLayer.Pages : ScreenLayer.Popups);
        if (page.Parent != layer) page.SetParent(layer, keepWorldPlace: false);
        var shop = page.Get<ShopController>();
        if (shop != null) shop.SetOpenSource(openSource);
        if (!page.ActiveSelf) m_shopOpenCommitted = false;
        if (commit) CommitShopOpen(openSource);
        else if (!page.ActiveSelf && shop != null) shop.DeferImpressions();
        ShopUI.Show();
    }

    void CloseShop()
    {
        bool wasVisited = m_shopOpenCommitted && ShopUI.IsShown;
        ShopUI.Close();
        m_shopOpenCommitted = false;
        if (wasVisited && MainUI.IsActive) Service.EventManager.SendEvent(new ReturnFromShopEvent());
    }
}
