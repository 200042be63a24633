using System.Numerics;
using Core.Analytics.Offers;
using Core.Events;
using Core.Gameplay;
using Core.Shop.Data;
using DorvoBrumo.Backend;
using DorvoBrumo.IAP;
using Engine.Loop;
using Engine.UI;
using Engine.UI.Widgets;
using Foundation.Rendering;
using ZarederIdeve.Contracts.Communication.HubDtos;

namespace Core.Shop;

/// <summary>
/// The shop's page. Each time it opens it fills itself from the server's storefront or from the catalogue, and follows changes,
/// except that a newer storefront never replaces the cards under the player's finger.
/// </summary>
public sealed class ShopController : Component, IEventHandler<RemoveAdsPurchasedEvent>
{
    public const string SpecialTag = "special", BundleTag = "bundle", GoldTag = "gold";
    const string ManifestKey = "manifest";
    const string Placement = "shop";

    /// <summary>An offer with several of these counts as the first.</summary>
    static readonly string[] s_cardTags = [SpecialTag, BundleTag, GoldTag];

    [Authored] ScrollView m_scroll = null!;
    [Authored] Rect m_maskRect = null!;
    [Authored] Button m_exitButton = null!;

    /// <summary>Over a popup there is no bar at the foot, so the list reaches further down.</summary>
    [Authored] float m_maskBottomOverPopups = 80;

    [Authored] ShopPackageView m_packageTemplate = null!;
    [Authored] ShopSpecialOfferView m_specialOfferTemplate = null!;
    [Authored] ShopAdOfferView? m_adOfferTemplate;
    [Authored] SceneObject m_packagesContainer = null!, m_bundlesContainer = null!;
    [Authored] SceneObject m_coinsSection = null!, m_bundlesSection = null!;
    [Authored] ShopShelves m_shelves = null!;

    float? m_maskRectBottomHigh;
    FPSRequestHandle m_fpsRequestHandle;
    BackendShop? m_subscribedShop;
    string m_visibilityKey = "";
    float m_visibilityPollTime;
    readonly List<ShopCard> m_cards = [];
    ShopAdOfferView? m_adCard;
    bool m_hideAdOffer;

    /// <summary>The storefront as it is drawn; null while the catalogue is shown.</summary>
    DrawnStorefront? m_drawn;

    /// <summary>The cards of offers that can be bought once.</summary>
    readonly List<ShopSpecialOfferView> m_specialCards = [];

    /// <summary>Impression ids by offer: a card that is rebuilt during a visit keeps its id.</summary>
    readonly Dictionary<string, string> m_showingIds = [];

    bool m_reportedShown;
    readonly List<(OfferSurfaceInfo Surface, OfferCustomParams Custom)> m_specialImpressions = [];

    public ShopOpenSource OpenSource { get; private set; }

    bool IsFrozen => m_drawn != null && Storefront() is { HasShop: true } shop && shop.ShopVersion != m_drawn.Version;

    /// <summary>Offers don't count as seen while a swipe may still turn back.</summary>
    public bool ImpressionsArmed { get; private set; } = true;

    /// <summary>The server's storefront, if the shop is to use it.</summary>
    public static BackendShop? Storefront() => SegmentedShopFeature.Enabled ? BackendService.Instance.Shop : null;

    /// <summary>The key of the offers that the shop will show: the server's, or those that ship with the game.</summary>
    public static string StorefrontToRender() => RenderableStorefront() is { } shop ? shop.StorefrontKey ?? "" : ManifestKey;

    public static string ShopOpenSourceName(ShopOpenSource source) =>
        source == ShopOpenSource.PurchaseBoosterPopup ? "purchase_booster" : ShopOpenAnalyticsEvent.GetTrigger(source);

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
        m_drawn = null;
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

    public void OnEventReceived(ref RemoveAdsPurchasedEvent evt) => Populate();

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
        if (IsFrozen) m_drawn!.Count(productId);
        if (m_drawn is { IsEmpty: true }) m_drawn = null;
        Populate();
    }

    public static bool PassesNoAdsFilter(ShopManifestEntry row, bool ownsPermanentNoAds) =>
        row.AdRemovalVisibility != (ownsPermanentNoAds ? NoAdsVisibility.HideIfOwned : NoAdsVisibility.ShowOnlyIfOwned);

    static string? CardTagOf(ShopOfferDto offer) => Array.Find(s_cardTags, offer.HasTag);

    /// <summary>Not one with a mistake in every offer: the page would be empty.</summary>
    static BackendShop? RenderableStorefront()
    {
        bool ownsAdRemoval = PurchaseFlowController.OwnsPermanentAdRemoval();
        return Storefront() is { } shop
            && shop.Offers.Any(offer => CardTagOf(offer) != null && !IsUseless(offer, ownsAdRemoval)) ? shop : null;
    }

    /// <summary>It is for sale, but would bring the player nothing, and so gets no card.</summary>
    static bool IsUseless(ShopOfferDto offer, bool ownsAdRemoval) =>
        DrawnStorefront.IsOnSale(offer) && !ShopProductRegistrar.CanDeliver(offer.CurrentStep(), ownsAdRemoval);

    static void WarnOfUselessOffers(bool ownsAdRemoval)
    {
        foreach (var offer in Storefront()?.Offers.Where(offer => IsUseless(offer, ownsAdRemoval)) ?? [])
        {
            string goods = ProductCatalog.DescribeRewards(ProductCatalog.ToIapRewards(offer.CurrentStep()?.Rewards));
            Log.Warning($"[Shop] The offer '{offer.OfferId}' has no card, as it would bring this player nothing: {goods}");
        }
    }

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
        if (!IsFrozen) m_drawn = RenderableStorefront() is { } shop ? new(shop) : null;
        Clear();
        int adOfferTopIndex = m_bundlesContainer.SiblingIndex;
        bool ownsAdRemoval = PurchaseFlowController.OwnsPermanentAdRemoval();
        WarnOfUselessOffers(ownsAdRemoval);
        if (m_drawn != null) RenderStorefront(m_drawn, ownsAdRemoval);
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
        m_adCard = null;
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

    void RenderStorefront(DrawnStorefront shop, bool ownsAdRemoval)
    {
        var offers = shop.Offers.Where(DrawnStorefront.IsOnSale)
            .Where(offer => !IsUseless(offer, ownsAdRemoval)).ToLookup(CardTagOf);
        foreach (var (index, offer) in offers[SpecialTag].Index().Concat(offers[BundleTag].Index()))
        {
            bool isSpecial = offer.HasTag(SpecialTag);
            var style = StyleFor(offer, isSpecial, index);
            if (isSpecial && ShopPurchaseFlags.IsPurchased(style?.HideAfterPurchaseKey)) continue;
            SpawnBundle(offer.OfferId, isSpecial).Initialize(offer, style, ownsAdRemoval, shop.Key, shop.Version);
        }

        foreach (var offer in offers[GoldTag])
            Spawn(m_packageTemplate, m_packagesContainer, offer.OfferId).Initialize(offer, shop.Key, shop.Version);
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
        m_shelves.Arrange();
    }

    public void DeferImpressions() => ImpressionsArmed = false;

    public void CommitOpening()
    {
        if (ImpressionsArmed) return;
        ImpressionsArmed = true;
        FlushImpressions();
    }

    /// <summary>The card's index among the special offers and the free video; null if it is the only one.</summary>
    public (int? SlotIndex, int OptionsCount) OfferSlot(SceneObject card)
    {
        List<SceneObject> offers = [.. m_specialCards.Select(static special => special.Owner)
            .Where(static offer => offer.ActiveSelf).OrderBy(static offer => offer.SiblingIndex)];
        if (m_adCard != null && m_adCard.Owner.ActiveSelf)
            offers.Insert(m_adCard.Owner.SiblingIndex < m_bundlesContainer.SiblingIndex ? 0 : offers.Count, m_adCard.Owner);
        int index = offers.IndexOf(card);
        return (offers.Count >= 2 && index >= 0 ? index : null, Math.Max(1, offers.Count));
    }

    void CollectImpressions()
    {
        foreach (var card in m_specialCards)
        {
            string? id = card.Offer?.OfferId ?? card.ProductId;
            string key = (card.Offer != null ? "storefront:" : "manifest:") + id;
            m_showingIds.TryAdd(key, ShopOfferSurface.NewShowingId());
            var (slot, options) = OfferSlot(card.Owner);
            var surface = new OfferSurfaceInfo(new OfferContext("special_offer", m_showingIds[key], id), slot, options);
            card.SetOfferSurface(surface);

            var custom = OfferCustomParams.Create().Add("shop_open_source", ShopOpenSourceName(OpenSource))
                .Add("storefront", StorefrontToRender());
            if (card.Offer is { } offer)
                custom.Add("shop_version", m_drawn?.Version).Add("reset_key", offer.ResetKey)
                    .Add("step", offer.CurrentStepIndex());
            m_specialImpressions.Add((surface, custom));
        }
    }

    void FlushImpressions()
    {
        if (!ImpressionsArmed || !IsActiveAndEnabled) return;
        string trigger = OpenSource == ShopOpenSource.MainMenu ? "manual" : "auto";
        foreach (var (surface, custom) in m_specialImpressions)
            OfferShownTracker.Report(true, surface.Context, Placement, trigger, surface.SlotIndex, surface.OptionsCount, custom);
        if (m_reportedShown || m_drawn == null) return;
        m_reportedShown = true;
        BackendShop.ReportShown([.. m_cards.Select(static card => card.Offer).OfType<ShopOfferDto>()]);
    }

    /// <summary>A newer storefront may say nothing of these offers, so what is bought is counted here as well.</summary>
    sealed class DrawnStorefront(BackendShop shop)
    {
        public string? Key { get; } = shop.StorefrontKey;

        public string? Version { get; } = shop.ShopVersion;

        public List<ShopOfferDto> Offers { get; } = [.. shop.Visible];

        public bool IsEmpty => !Offers.Exists(IsOnSale);

        public static bool IsOnSale(ShopOfferDto offer) => offer.CurrentSku() != null && !offer.IsSoldOut();

        public void Count(string productId)
        {
            int index = Offers.FindIndex(offer => offer.CurrentSku() == productId);
            if (index >= 0) Offers[index] = Offers[index].WithPurchases(1);
        }
    }
}
