using System.Numerics;
using Core.Analytics.Offers;
using Core.Events;
using Core.Gameplay;
using DorvoBrumo.Backend;
using DorvoBrumo.IAP;
using Engine.Loop;
using Engine.UI;
using Engine.UI.Widgets;
using Foundation.Rendering;

namespace Core.Shop;

/// <summary>
/// The shop's page. Each time it opens it fills itself from the server's storefront or from the catalogue, and follows changes,
/// except that a newer storefront never replaces the cards under the player's finger.
/// </summary>
public sealed partial class ShopController : Component, IEventHandler<RemoveAdsPurchasedEvent>
{
    const string ManifestKey = "manifest";

    [Authored] ScrollView m_scroll = null!;
    [Authored] Rect m_maskRect = null!;
    [Authored] Button m_exitButton = null!;

    /// <summary>Over a popup there is no bar at the foot, so the list reaches further down.</summary>
    [Authored] float m_maskBottomOverPopups = 80;

    float? m_maskRectBottomHigh;
    FPSRequestHandle m_fpsRequestHandle;
    BackendShop? m_subscribedShop;
    string m_visibilityKey = "";
    float m_visibilityPollTime;

    public ShopOpenSource OpenSource { get; private set; }

    /// <summary>The server's storefront, if the shop is to use it.</summary>
    public static BackendShop? Storefront() => SegmentedShopFeature.Enabled ? BackendService.Instance.Shop : null;

    /// <summary>The key of the offers that the shop will show: the server's, or those that ship with the game.</summary>
    public static string StorefrontToRender() => RenderableStorefront() is { } shop ? shop.StorefrontKey ?? "" : ManifestKey;

    public static string ShopOpenSourceName(ShopOpenSource source) =>
        source == ShopOpenSource.PurchaseBoosterPopup ? "purchase_booster" : ShopOpenAnalyticsEvent.GetTrigger(source);

    bool IsFrozen => m_renderedVersion != null && Storefront() is { HasShop: true } shop && shop.ShopVersion != m_renderedVersion;

    public override void OnEnable()
    {
        m_fpsRequestHandle = AdaptiveFPSService.Instance.AddFPSRequester(this, FPSMode.UltraHigh);
        Service.EventManager.AddListener(this);
        IAPService.Instance.Purchased += OnPurchased;
        m_subscribedShop = Storefront();
        m_subscribedShop?.Changed += OnStorefrontChanged;
        m_hideAdOffer = m_reportedShown = false;
        ShopAdOfferAnalytics.OnShopOpened(ShopOpenSourceName(OpenSource));
        Populate();
        m_scroll.Stop();
        m_scroll.Content.AnchoredPosition = Vector2.Zero;
    }

    /// <summary>Offers expire and their conditions change without any event.</summary>
    public override void OnUpdate()
    {
        if ((m_visibilityPollTime += Time.UnscaledDelta) < 1) return;
        m_visibilityPollTime = 0;
        if (!IsFrozen && VisibilityKey() != m_visibilityKey) Populate();
    }

    public override void OnDisable()
    {
        m_fpsRequestHandle.Dispose();
        Service.EventManager.RemoveListener(this);
        IAPService.Instance.Purchased -= OnPurchased;
        m_subscribedShop?.Changed -= OnStorefrontChanged;
        m_showingIds.Clear();
        OfferShownTracker.ResetPlacement(Placement);
        Clear();
        ImpressionsArmed = true;
    }

    public void SetOpenSource(ShopOpenSource source)
    {
        OpenSource = source;
        bool isOverPopup = source != ShopOpenSource.MainMenu;
        m_exitButton.Owner.SetActive(isOverPopup);
        m_maskRectBottomHigh ??= m_maskRect.OffsetMin.Y;
        m_maskRect.OffsetMin = m_maskRect.OffsetMin with { Y = isOverPopup ? m_maskBottomOverPopups : m_maskRectBottomHigh.Value };
    }

    public void OnEventReceived(ref RemoveAdsPurchasedEvent evt)
    {
        if (!IsFrozen) Populate();
    }

    [Callable]
    public void Exit() => UIController.Instance!.ShowShopUI(false);

    static string VisibilityKey() => Storefront() is { } shop
        ? string.Join('|', shop.Visible.Select(static offer => $"{offer.OfferId}:{offer.CurrentStepIndex()}"))
        : "";

    void OnStorefrontChanged()
    {
        if (IsFrozen)
            Log.Message("[Shop] Storefront changed while the shop is open — keeping the rendered shop until it is reopened.");
        else Populate();
    }

    void OnPurchased(string productId)
    {
        m_hideAdOffer = true;
        if (IsFrozen) HideSoldOut(productId);
        else Populate();
    }

    void HideSoldOut(string productId)
    {
        foreach (var card in m_cards.Where(card => card.ProductId == productId))
        {
            if (card.Offer is not { MaxPurchases: > 0 } offer) continue;
            if (offer.Purchases + Storefront()!.UnconfirmedPurchases(offer.OfferId, offer.ResetKey) >= offer.MaxPurchases)
                card.Owner.SetActive(false);
        }

        ShowFilledSections();
    }
}
