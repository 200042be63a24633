using Core.Analytics.Offers;
using Core.Shop;
using Core.UI;
using Engine.Drawing;
using Engine.UI;

namespace Core.Gameplay.UI;

/// <summary>The pages of offers below the popup, and their impression analytics.</summary>
/// <param name="root">Carries the carousel.</param>
/// <param name="pagePrefab">For offers of a style that has no template of its own.</param>
/// <param name="card">A single card; it counts as an offer only when other code has activated it.</param>
sealed class AddMovesOffers(
    SceneObject popup, SceneObject? root, Rect? pageParent, SceneObject? pagePrefab, List<AddMovesPopup.EgoStyle> styles,
    LevelEndOfferView? card)
{
    const string InitialShowMethod = "initial";

    readonly AutoSlider? m_slider = root != null ? root.Get<AutoSlider>() : null;
    readonly List<EgoDto> m_offers = [];
    readonly List<EgoPageView> m_pages = [];
    EgoShowing? m_showing;

    /// <summary>Seconds until the popup has opened; nothing counts as shown before.</summary>
    float m_openRemaining;

    public bool IsCarouselShown => root != null && root.ActiveSelf;

    public bool IsCardShown => card != null && card.Owner.ActiveSelf;

    public bool IsShown => IsCardShown || IsCarouselShown;

    public IReadOnlyList<EgoPageView> Pages => m_pages;

    public string? ProductId => m_pages is [var first, ..] ? first.Sku : IsCardShown ? card!.ProductId : null;

    /// <summary>Takes the last showing's offers away.</summary>
    public void Clear()
    {
        End();
        m_pages.Clear();
        if (card != null) card.Owner.SetActive(false);
        if (root != null) root.SetActive(false);
    }

    /// <summary>Shows a page for each offer that the player may have, if there are any.</summary>
    /// <param name="moves">The balls that come with an offer.</param>
    /// <param name="badge">Their icon.</param>
    public void Show(int moves, Sprite? badge)
    {
        if (root == null || pageParent == null || pagePrefab == null) return;
        var showing = new EgoShowing();
        if (!FillPages(pageParent.Owner, showing, moves, badge)) return;
        root.SetActive(true);
        m_showing = showing;
        m_openRemaining = popup.TryGet(out AnimationGroup? opening)
            ? opening.Animations.Select(static animation => animation.InDelay + animation.GetInDuration()).DefaultIfEmpty().Max()
            : 0;
    }

    /// <summary>Each frame, as long as the player hasn't decided.</summary>
    public void ReportInView()
    {
        if (m_showing == null) return;
        if (m_openRemaining > 0) m_openRemaining -= TimeUtility.ClampedDeltaTime;
        else if (m_pages.Count > 0) ReportPageInView();
        else if (card != null && card.Owner.IsActive) card.ReportShown(InitialShowMethod);
    }

    public void SetCloseReason(string reason)
    {
        if (m_showing != null) m_showing.CloseReason = reason;
    }

    public void End()
    {
        if (m_showing is not { } showing) return;
        m_showing = null;
        string? product = m_pages.Count == 0 && card != null ? card.ProductId : null;
        var reason = OfferCustomParams.Create().Add("close_reason", showing.CloseReason ?? EgoShowing.CloseClosed);
        OfferAnalytics.SendViewClose(showing.Context(product), "main", reason);
    }

    bool FillPages(SceneObject parent, EgoShowing showing, int moves, Sprite? badge)
    {
        foreach (var oldPage in parent.Children.ToArray())
        {
            oldPage.SetActive(false);
            oldPage.Destroy();
        }

        Egos.GetEligible(m_offers, showing.InstallDays, showing.IsPayer);
        Log.Message(
            $"[AddMoves] EGOs: {m_offers.Count} eligible on {popup.Name} (variant={showing.Variant}, segment={showing.Segment})");
        showing.OptionsCount = m_offers.Count;
        foreach (var offer in m_offers)
        {
            var page = PagePrefabFor(offer.Style).Clone(parent).Get<EgoPageView>()!;
            page.Owner.Name = offer.ShortName;
            page.Bind(offer, moves, badge, showing, slot: m_pages.Count);
            m_pages.Add(page);
        }

        return m_pages.Count > 0;
    }

    SceneObject PagePrefabFor(string style)
    {
        var match = styles.Find(entry => style.Equals(entry.Key, StringComparison.OrdinalIgnoreCase));
        return match != null && style.Length > 0 ? match.Prefab : pagePrefab!;
    }

    void ReportPageInView()
    {
        if (m_slider == null)
        {
            m_pages[0].ReportShown(InitialShowMethod);
            return;
        }

        var page = m_pages.ElementAtOrDefault(m_slider.CurrentPageIndex);
        if (page == null || m_slider.IsSliding || m_slider.IsDragging) return;
        page.ReportShown(m_slider.LastPositioning switch
        {
            AutoSlider.Positioning.Auto => "auto",
            AutoSlider.Positioning.Manual => "manual",
            _ => InitialShowMethod,
        });
    }
}
