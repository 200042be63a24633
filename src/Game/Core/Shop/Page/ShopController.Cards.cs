using Core.Analytics.Offers;
using Core.Shop.Data;
using DorvoBrumo.Backend;
using ZarederIdeve.Contracts.Communication.HubDtos;

namespace Core.Shop;

/// <summary>Which cards the page shows.</summary>
public sealed partial class ShopController
{
    public const string SpecialTag = "special", BundleTag = "bundle", GoldTag = "gold";

    /// <summary>An offer with several of these counts as the first.</summary>
    static readonly string[] s_cardTags = [SpecialTag, BundleTag, GoldTag];

    readonly List<ShopCard> m_cards = [];

    [Authored] ShopPackageView m_packageTemplate = null!;
    [Authored] ShopSpecialOfferView m_specialOfferTemplate = null!;
    [Authored] ShopAdOfferView? m_adOfferTemplate;
    [Authored] SceneObject m_packagesContainer = null!, m_bundlesContainer = null!;
    [Authored] SceneObject m_coinsSection = null!, m_bundlesSection = null!;

    ShopAdOfferView? m_adCard;
    bool m_hideAdOffer;

    /// <summary>Null while the catalogue is shown.</summary>
    string? m_renderedVersion;

    public static bool PassesNoAdsFilter(ShopManifestEntry row, bool ownsPermanentNoAds) =>
        row.AdRemovalVisibility != (ownsPermanentNoAds ? NoAdsVisibility.HideIfOwned : NoAdsVisibility.ShowOnlyIfOwned);

    static string? CardTagOf(ShopOfferDto offer) => Array.Find(s_cardTags, offer.HasTag);

    static BackendShop? RenderableStorefront() =>
        Storefront() is { } shop && shop.Offers.Any(static offer => CardTagOf(offer) != null) ? shop : null;

    /// <summary>The row of the catalogue that gives a storefront's card its look.</summary>
    static ShopManifestEntry? StyleFor(ShopOfferDto offer, bool isSpecial, int index)
    {
        string? sku = offer.CurrentSku();
        if ((ShopProductRegistrar.FindRow(sku) ?? ShopProductRegistrar.FindFamily(sku)) is { } own) return own;
        var styles = ShopProductRegistrar.Rows.FindAll(row => row is { ShowInList: true, IsSpecialOffer: true }
            && PassesNoAdsFilter(row, ownsPermanentNoAds: false) && ShopOfferSurface.IsSpecialOffer(row) == isSpecial);
        var style = styles.ElementAtOrDefault(Math.Min(index, styles.Count - 1));
        Log.Warning(style == null
            ? $"[Shop] No compiled bundle look exists for '{sku}' (offer {offer.OfferId}); the card renders with its "
                + "template defaults."
            : $"[Shop] No compiled bundle sells '{sku}' (offer {offer.OfferId}); using the look of '{style.ProductId}' at "
                + $"position {index}. Add a manifest entry whose product id is '{sku}' without its shop suffix.");
        return style;
    }

    /// <summary>Switched off first, so that it stops moving and leaves the layout at once.</summary>
    static void Discard(SceneObject card)
    {
        card.SetActive(false);
        card.Destroy();
    }

    void Populate()
    {
        (m_visibilityKey, m_visibilityPollTime) = (VisibilityKey(), 0);
        Clear();
        int adOfferTopIndex = m_bundlesContainer.SiblingIndex;
        bool ownsAdRemoval = PurchaseFlowController.OwnsPermanentAdRemoval();
        if (RenderableStorefront() is { } shop) RenderStorefront(shop, ownsAdRemoval);
        else RenderCatalogue(ownsAdRemoval);
        if (m_adOfferTemplate != null && !m_hideAdOffer && ShopAdOffer.IsVisible)
        {
            m_adCard = m_adOfferTemplate.Owner.Clone(m_bundlesSection).Get<ShopAdOfferView>()!;
            m_adCard.Initialize(adOfferTopIndex, this, m_scroll.Viewport);
        }

        ShowFilledSections();
        CollectImpressions();
        FlushImpressions();
    }

    void Clear()
    {
        foreach (var card in m_cards) Discard(card.Owner);
        if (m_adCard != null) Discard(m_adCard.Owner);
        m_cards.Clear();
        m_specialCards.Clear();
        m_specialImpressions.Clear();
        (m_adCard, m_renderedVersion) = (null, null);
    }

    void RenderCatalogue(bool ownsAdRemoval)
    {
        foreach (var row in ShopProductRegistrar.Rows)
        {
            if (!row.ShowInList || !PassesNoAdsFilter(row, ownsAdRemoval)
                || ShopPurchaseFlags.IsPurchased(row.HideAfterPurchaseKey)) continue;
            if (row.IsSpecialOffer) SpawnBundle(row.ProductId, ShopOfferSurface.IsSpecialOffer(row)).Initialize(row);
            else Spawn(m_packageTemplate, m_packagesContainer, row.ProductId).Initialize(row);
        }
    }

    void RenderStorefront(BackendShop shop, bool ownsAdRemoval)
    {
        var offers = shop.Visible.Where(static offer => offer.CurrentSku() != null).ToLookup(CardTagOf);
        foreach (var (index, offer) in offers[SpecialTag].Index().Concat(offers[BundleTag].Index()))
        {
            bool isSpecial = offer.HasTag(SpecialTag);
            var style = StyleFor(offer, isSpecial, index);
            if (isSpecial && ShopPurchaseFlags.IsPurchased(style?.HideAfterPurchaseKey)) continue;
            SpawnBundle(offer.OfferId, isSpecial).Initialize(offer, style, ownsAdRemoval, shop.StorefrontKey, shop.ShopVersion);
        }

        foreach (var offer in offers[GoldTag])
            Spawn(m_packageTemplate, m_packagesContainer, offer.OfferId).Initialize(offer, shop.StorefrontKey, shop.ShopVersion);
        m_renderedVersion = shop.ShopVersion;
    }

    ShopSpecialOfferView SpawnBundle(string name, bool isSpecial)
    {
        var card = Spawn(m_specialOfferTemplate, m_bundlesContainer, name);
        if (isSpecial) m_specialCards.Add(card);
        return card;
    }

    T Spawn<T>(T template, SceneObject container, string name) where T : ShopCard
    {
        var card = template.Owner.Clone(container).Get<T>()!;
        card.Owner.Name = name;
        m_cards.Add(card);
        return card;
    }

    void ShowFilledSections()
    {
        m_coinsSection.SetActive(m_cards.Exists(static card => card is ShopPackageView && card.Owner.ActiveSelf));
        m_bundlesContainer.SetActive(m_cards.Exists(static card => card is ShopSpecialOfferView && card.Owner.ActiveSelf));
        m_bundlesSection.SetActive(m_bundlesContainer.ActiveSelf || (m_adCard != null && m_adCard.Owner.ActiveSelf));
    }
}
