using Core.Analytics.Offers;
using Core.Gameplay;
using DorvoBrumo.Backend;
using ZarederIdeve.Contracts.Communication.HubDtos;

namespace Core.Shop;

/// <summary>Reports which offers the player has seen.</summary>
public sealed partial class ShopController
{
    const string Placement = "shop";

    /// <summary>The cards of offers that can be bought once.</summary>
    readonly List<ShopSpecialOfferView> m_specialCards = [];

    readonly List<(OfferSurfaceInfo Surface, OfferCustomParams Custom)> m_specialImpressions = [];

    /// <summary>Impression ids by offer: a card that is rebuilt during a visit keeps its id.</summary>
    readonly Dictionary<string, string> m_showingIds = [];

    bool m_reportedShown;

    /// <summary>Offers don't count as seen while a swipe may still turn back.</summary>
    public bool ImpressionsArmed { get; private set; } = true;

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
                custom.Add("shop_version", m_renderedVersion).Add("reset_key", offer.ResetKey)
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
        if (m_reportedShown || m_renderedVersion == null) return;
        m_reportedShown = true;
        BackendShop.ReportShown([.. m_cards.Select(static card => card.Offer).OfType<ShopOfferDto>()]);
    }
}
