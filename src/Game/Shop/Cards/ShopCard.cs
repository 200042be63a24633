using Core.Analytics.Offers;
using Core.Shop.Data;
using DorvoBrumo.Backend;
using DorvoBrumo.IAP;
using Engine.UI;
using Engine.UI.Widgets;
using ZarederIdeve.Contracts.Communication.HubDtos;

namespace Core.Shop;

/// <summary>
/// What the shop's cards share: a row of the catalogue or an offer of the storefront, its price, badge and purchase.
/// </summary>
public abstract class ShopCard : Component
{
    [Authored] Button m_purchaseButton = null!;
    [Authored] Image m_iconImage = null!;
    [Authored] SceneObject m_badge = null!;
    [Authored] LocalizedText m_badgeText = null!;

    ShopManifestEntry? m_entry;
    string? m_storefrontKey, m_shopVersion;
    OfferSurfaceInfo m_offerSurface;

    public string? ProductId { get; private set; }

    /// <summary>Null on a card of the catalogue.</summary>
    public ShopOfferDto? Offer { get; private set; }

    public override void OnCreate() => m_purchaseButton.Clicked.Add(Buy);

    /// <summary>The card was reported as an offer, so its purchase is reported as that offer's.</summary>
    public void SetOfferSurface(OfferSurfaceInfo info) => m_offerSurface = info;

    protected void Sell(ShopManifestEntry entry)
    {
        (m_entry, ProductId) = (entry, entry.ProductId);
        m_purchaseButton.Get<StorePrice>()!.Show(ProductId, entry.PriceUSD);
    }

    protected void Sell(ShopOfferDto offer, string? storefrontKey, string? shopVersion)
    {
        (Offer, ProductId, m_storefrontKey, m_shopVersion) = (offer, offer.CurrentSku(), storefrontKey, shopVersion);
        m_purchaseButton.Get<StorePrice>()!.Show(ProductId, offer.FallbackPriceUsd());
    }

    protected void ShowIcon(ShopManifestEntry? style)
    {
        if (style != null && style.Icon != null) m_iconImage.Sprite = style.Icon;
    }

    protected void ShowBadge(BadgeType badge)
    {
        m_badge.SetActive(badge != BadgeType.None);
        if (badge != BadgeType.None) m_badgeText.Key = badge == BadgeType.Popular ? "popular" : "best_value";
    }

    static void OnPurchaseComplete(bool success)
    {
        if (!success && UIController.Instance != null) UIController.Instance.ShowPurchaseFailedUI(true);
    }

    void Buy()
    {
        if (string.IsNullOrEmpty(ProductId)) return;
        if (m_offerSurface.IsSet) BuyAsOffer(m_offerSurface);
        else if (Offer != null) IAPService.Instance.BuyShopOffer(Offer, OnPurchaseComplete, m_storefrontKey, m_shopVersion);
        else IAPService.Instance.Buy(ProductId, OnPurchaseComplete);
    }

    bool BuyAsOffer(OfferSurfaceInfo surface) => Offer != null
        ? OfferPurchaseFlow.BuyShopOffer(
            surface.Context, Offer, m_storefrontKey, m_shopVersion, OnPurchaseComplete, Offer.CurrentStepIndex(),
            ShopOfferSurface.ItemsOf(Offer.CurrentStep()), surface.SlotIndex, surface.OptionsCount)
        : OfferPurchaseFlow.Buy(
            surface.Context, ProductId, OnPurchaseComplete, null,
            OfferItems.FromManifestEntry(m_entry), surface.SlotIndex, surface.OptionsCount);
}
