/*
 * Builds the carousel of offers and follows one showing of it from opening to close.
 * SetupLevelEndOfferView ends the previous showing, decides whether offers are due, fills the
 * pages and starts a new showing, held in m_offerShowing. While that is set and the popup is
 * unresolved, OnLateUpdate waits for the opening animation and then reports the page in view.
 * EndOfferShowing sends the close event with the last reason set and clears the field, so each
 * showing is closed once.
 */
using Core.Analytics.Offers;
using Core.Shop;
using Core.UI;
using Engine.UI;

namespace Core.Gameplay.UI;

/// <summary>The pages of level-end offers below the popup, and their impression analytics.</summary>
public sealed partial class AddMovesPopup
{
    const string InitialShowMethod = "initial";

    /// <summary>A player with this many wins in a row sees offers at the first failure of a level.</summary>
    const int OfferWinStreak = 3;

    [Authored] IntVariable? m_failCount;
    [Authored] IntVariable? m_rawWinStreak;

    /// <summary>A single card; it counts as an offer only when other code has activated it.</summary>
    [Authored] LevelEndOfferView? m_levelEndOfferView;

    /// <summary>Carries the carousel.</summary>
    [Authored] SceneObject? m_egoRoot;

    [Authored] Rect? m_egoPageParent;
    [Authored] SceneObject? m_egoPagePrefab;
    [Authored] List<EgoStyle> m_egoStyles = [];

    readonly List<EgoDto> m_egos = [];
    readonly List<EgoPageView> m_egoPages = [];
    AutoSlider? m_egoSlider;
    EgoShowing? m_offerShowing;

    /// <summary>Seconds until the popup has opened; nothing counts as shown before.</summary>
    float m_offerOpenRemaining;

    bool IsEgoShown => m_egoRoot != null && m_egoRoot.ActiveSelf;

    bool IsCardShown => m_levelEndOfferView != null && m_levelEndOfferView.Owner.ActiveSelf;

    bool IsLevelEndOfferShown => IsCardShown || IsEgoShown;

    /// <summary>The player's first failure ever, a level that was failed before, or a streak worth saving.</summary>
    bool IsMomentForOffers =>
        m_failCount == null || m_failCount.Value == 0 || FailsOnThisLevel >= 1
        || (m_rawWinStreak != null && m_rawWinStreak.Value >= OfferWinStreak);

    public override void OnLateUpdate()
    {
        if (m_offerShowing == null || m_resolved) return;
        if (m_offerOpenRemaining > 0) m_offerOpenRemaining -= TimeUtility.ClampedDeltaTime;
        else if (m_egoPages.Count > 0) ReportPageInView();
        else if (m_levelEndOfferView != null && m_levelEndOfferView.Owner.IsActive)
            m_levelEndOfferView.ReportShown(InitialShowMethod);
    }

    public void ReportLevelEndOfferPress() => ReportClick(PlayOnDecision.ContinueIap);

    public void NotifyLevelEndOfferPurchased()
    {
        Resolve(EgoShowing.ClosePurchased);
        ResetWarnings();
    }

    /// <summary>
    /// Pages are bound with m_currentAddMoveCount, so that must be up to date before this runs.
    /// </summary>
    void SetupLevelEndOfferView()
    {
        // Must come before the pages are cleared, because the close event looks at their number to
        // decide whether the card's product belongs in it.
        EndOfferShowing();
        m_egoPages.Clear();
        if (m_levelEndOfferView != null) m_levelEndOfferView.Owner.SetActive(false);
        if (m_egoRoot == null) return;
        m_egoRoot.SetActive(false);
        // The rewarded video takes precedence over offers. Without it the moment still has to fit:
        // a player with 5 failures in all, none at this level, and 2 wins in a row sees none.
        if (ShouldOfferRewardedContinue() || !IsMomentForOffers || !Egos.Enabled) return;

        var showing = new EgoShowing();
        // With no pages the carousel stays hidden and no showing begins, so no close event is sent
        // for it later.
        if (!SetupEgos(showing)) return;
        m_egoRoot.SetActive(true);
        BeginOfferShowing(showing);
    }

    bool SetupEgos(EgoShowing showing)
    {
        if (m_egoPageParent == null || m_egoPagePrefab == null) return false;
        var parent = m_egoPageParent.Owner;
        // Loops over a copy, since destroying pages changes the parent's children.
        foreach (var oldPage in parent.Children.ToArray())
        {
            oldPage.SetActive(false);
            oldPage.Destroy();
        }

        // Eligibility uses the install days and payer state held by the showing, the same object
        // that the pages are bound to.
        Egos.GetEligible(m_egos, showing.InstallDays, showing.IsPayer);
        Log.Message(
            $"[AddMoves] EGOs: {m_egos.Count} eligible on {Owner.Name} (variant={showing.Variant}, segment={showing.Segment})");
        showing.OptionsCount = m_egos.Count;
        foreach (var offer in m_egos)
        {
            var page = EgoPagePrefabFor(offer.Style).Clone(parent).Get<EgoPageView>()!;
            page.Owner.Name = offer.ShortName;
            // The page is added only after binding, so slots count from 0 in the order of the
            // offers.
            page.Bind(offer, m_currentAddMoveCount, CurrentTierSprite, showing, slot: m_egoPages.Count);
            m_egoPages.Add(page);
        }

        return m_egoPages.Count > 0;
    }

    SceneObject EgoPagePrefabFor(string style)
    {
        var match = m_egoStyles.Find(entry => style.Equals(entry.Key, StringComparison.OrdinalIgnoreCase));
        // An empty style gets the default page even if an entry has an empty key, as a new entry
        // does.
        return match != null && style.Length > 0 ? match.Prefab : m_egoPagePrefab!;
    }

    void BeginOfferShowing(EgoShowing showing)
    {
        m_offerShowing = showing;
        // Waits for the animation that ends last: delays and durations of 0.2 + 0.3 and 0.1 + 0.6
        // give 0.7 seconds. DefaultIfEmpty makes an empty group give 0, where Max alone would
        // throw.
        m_offerOpenRemaining = Owner.TryGet(out AnimationGroup? opening)
            ? opening.Animations.Select(static animation => animation.InDelay + animation.GetInDuration()).DefaultIfEmpty().Max()
            : 0;
    }

    void ReportPageInView()
    {
        if (m_egoSlider == null)
        {
            m_egoPages[0].ReportShown(InitialShowMethod);
            return;
        }

        var page = m_egoPages.ElementAtOrDefault(m_egoSlider.CurrentPageIndex);
        // A page counts as seen only at rest, not while it slides or is dragged past.
        if (page == null || m_egoSlider.IsSliding || m_egoSlider.IsDragging) return;
        page.ReportShown(m_egoSlider.LastPositioning switch
        {
            AutoSlider.Positioning.Auto => "auto",
            AutoSlider.Positioning.Manual => "manual",
            _ => InitialShowMethod,
        });
    }

    void SetOfferCloseReason(string reason)
    {
        if (m_offerShowing != null) m_offerShowing.CloseReason = reason;
    }

    void EndOfferShowing()
    {
        if (m_offerShowing is not { } showing) return;
        // Cleared before sending, so that a second call finds no showing and sends nothing.
        m_offerShowing = null;
        string? product = m_egoPages.Count == 0 && m_levelEndOfferView != null ? m_levelEndOfferView.ProductId : null;
        var reason = OfferCustomParams.Create().Add("close_reason", showing.CloseReason ?? EgoShowing.CloseClosed);
        OfferAnalytics.SendViewClose(showing.Context(product), "main", reason);
    }

    /// <summary>The page template for the offers of one style.</summary>
    public sealed class EgoStyle
    {
        [Authored] public string Key { get; set; } = "";

        [Authored] public SceneObject Prefab { get; set; } = null!;
    }
}
