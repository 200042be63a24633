/*
 * Runs the wheel's screen from opening to closing. A click on the spin button either buys a spin
 * or commits a free one; the service then holds a pending win, which Present plays as a chase.
 * Refresh also starts Present for wins left over from earlier. The flags for a running chase and
 * an open purchase keep these paths from overlapping, and OnClosed settles whatever was cut short
 * before it reports to the service.
 */
using Core.Analytics.Offers;
using Core.Shop;
using Core.Texts;
using Engine.UI;
using Engine.UI.Widgets;
using Foundation.Rendering;

namespace Core.LiveOps.PushTheTempo;

/// <summary>The wheel. It asks for spins and presents what the service has drawn; leaving it leads on to the claim.</summary>
public sealed partial class PushTheTempoScreen : LiveOpsPopup<PushTheTempoService>
{
    const string ExpiredWarningKey = "push_the_tempo.offer_has_expired", LogTag = "[PushTheTempoScreen]";

    /// <summary>In the order of the board.</summary>
    [Authored] List<PushTheTempoTileView> m_tiles = [];

    [Authored] SceneObject m_spinButtonRoot = null!;
    [Authored] Button m_spinButton = null!;
    [Authored] SceneObject m_activeStateRoot = null!, m_passiveStateRoot = null!;
    [Authored] StorePrice m_priceText = null!;
    [Authored] SceneObject m_freeText = null!;
    [Authored] Text m_passiveFreeText = null!;
    [Authored] string m_freeLocKey = "_free", m_useSpinLocKey = "push_the_tempo.spin";

    /// <summary>
    /// The purchase flag lasts from the order until the shop's answer. The close flag tells
    /// OnClosed that the screen was left through OnCloseClicked. The mismatch flag is not reset on
    /// opening, so a screen logs that error once.
    /// </summary>
    bool m_purchaseInFlight, m_closeHandled, m_configMismatchLogged;
    FPSRequestHandle m_fpsHandle;

    bool IsBusy => m_chaseRunning || m_purchaseInFlight || Feature.HasPendingPresentation;

    [Callable]
    public void OnSpinButtonClicked()
    {
        // A second click during a chase, a purchase or an unshown win does nothing. After that a
        // paid spin is checked before a free one.
        if (IsBusy) return;
        if (!Feature.HasActiveEvent)
        {
            Hub.ShowWarningText(Loc.Get(ExpiredWarningKey));
            OnCloseClicked();
        }
        else if (Feature.CanPurchaseSpin) BeginIAPPurchase(Feature.SpinCount + 1, Feature.GetNextSpinProductId());
        else if (Feature.CanSpin) HandleFreeSpin();
    }

    [Callable]
    public void OnInfoButtonClicked() => Hub.PushTheTempoInfoUI.Show();

    [Callable]
    public void OnProbabilitiesButtonClicked() => Hub.PushTheTempoProbabilitiesUI.Show();

    [Callable]
    public void OnCloseClicked()
    {
        // Must be set before Close, as OnClosed reads it to choose between a hidden and a finished
        // screen.
        m_closeHandled = true;
        Close();
    }

    /// <summary>
    /// Clears what the previous showing left behind. With -1 as the last landing, the first chase
    /// starts at the lowest tile still in its ring.
    /// </summary>
    protected override void OnOpen()
    {
        (m_purchaseInFlight, m_closeHandled, m_chaseRunning, m_lastLandedTile) = (false, false, false, -1);
        Feature.SetScreenOpen(true);
        Feature.MarkStartIntroShown();
        m_fpsHandle = AdaptiveFPSService.Instance.AddFPSRequester(this, FPSMode.UltraHigh);
        base.OnOpen();
    }

    protected override void OnClosed()
    {
        base.OnClosed();
        AdaptiveFPSService.Instance.RemoveFPSRequester(m_fpsHandle);
        // Read before SnapChaseToFinal, which clears the flag and would make each chase look
        // finished.
        bool animationFinished = !m_chaseRunning;
        SnapChaseToFinal();
        if (UIController.Instance != null)
        {
            Hub.PushTheTempoInfoUI.Hide();
            Hub.PushTheTempoProbabilitiesUI.Hide();
        }

        // Hidden from outside, it leaves the bank to the next return to the menu.
        if (!m_closeHandled)
        {
            Feature.NotifyScreenHidden(animationFinished);
            return;
        }

        Feature.NotifyScreenClosed(animationFinished);
        // The reward sequence is queued only if the service reports that it has parked rewards.
        if (Feature.ParkPendingClaimRewards()) MenuFlows.Enqueue<PushTheTempoEndRewardSequence>(isForced: true);
    }

    protected override void Refresh()
    {
        // A running chase owns the tiles. Rebinding them here could disturb its light, so the
        // chase refreshes the board itself after each win.
        if (!m_chaseRunning) RefreshBoard();
        // A full board without a pending win also goes through Present: its loop has nothing to
        // play, and it goes on to finalize the event and close the screen.
        if (!m_chaseRunning && !m_purchaseInFlight && (Feature.HasPendingPresentation || Feature.AreAllTilesWon))
            Present(m_replayStartDelay);
        RefreshSpinButton();
    }

    /// <summary>A win that the chase has yet to reach is shown as still to be had.</summary>
    static bool IsShownAsWon(int index) => Feature.IsTileWon(index) && !Feature.IsTileAwaitingPresentation(index);

    /// <summary>
    /// Views beyond the board's tile count are switched off. When there are too few views, those
    /// that exist are still bound.
    /// </summary>
    void RefreshBoard()
    {
        if (m_tiles.Count < Feature.TileCount && !m_configMismatchLogged)
        {
            m_configMismatchLogged = true;
            Log.Error($"{LogTag} the board has {Feature.TileCount} tiles but the canvas only has {m_tiles.Count} tile views — "
                + "the rest can't be shown.");
        }

        foreach (var (index, view) in m_tiles.Index())
        {
            view.Owner.SetActive(index < Feature.TileCount);
            if (index < Feature.TileCount) view.Bind(index, Feature.GetTile(index), IsShownAsWon(index));
        }
    }

    /// <summary>
    /// The passive label describes the win that waits to be shown, while the free text and the
    /// price describe the spin after it. The button stays visible as long as either exists.
    /// </summary>
    void RefreshSpinButton()
    {
        m_spinButtonRoot.SetActive(Feature.HasPendingPresentation || Feature.CanSpin);
        m_activeStateRoot.SetActive(!m_chaseRunning);
        m_passiveStateRoot.SetActive(m_chaseRunning);
        if (Feature.HasPendingPresentation)
            m_passiveFreeText.Value =
                Loc.Get(Feature.IsCommittedSpinFree(Feature.PendingPresentationWinIndex) ? m_freeLocKey : m_useSpinLocKey);

        bool isFree = Feature.IsNextSpinFree;
        m_freeText.SetActive(isFree);
        m_priceText.Owner.SetActive(!isFree && Feature.GetNextSpinProductId().Length > 0);
        m_priceText.Show(Feature.GetNextSpinProductId(), Feature.GetNextSpinFallbackPriceUSD());
        m_spinButton.Interactable = Feature.CanSpin && !IsBusy;
    }

    void HandleFreeSpin()
    {
        // Set first, or the service's change event would start the chase with the delay of a replay.
        m_chaseRunning = true;
        Feature.CommitFreeSpin();
        Present(initialDelay: 0);
    }

    /// <summary>
    /// With two spins made, the third is reported as spin number 3 but as step 2, since the step is
    /// the count before the purchase. Without a product id the attempt is rejected before the
    /// purchase flag is set, so the button isn't locked.
    /// </summary>
    void BeginIAPPurchase(int spinNumber, string productId)
    {
        var (context, step) = (Feature.AnalyticsContext, Feature.SpinCount);
        var custom = OfferCustomParams.Create().Add("spin_number", spinNumber).Add("remaining_tiles", Feature.RemainingTileCount);
        if (productId.Length == 0)
        {
            Log.Warning($"{LogTag} spin {spinNumber} has no product id — check the bundle's round products.");
            OfferPurchaseFlow.RejectLocally(context, productId, "product_missing", step, OfferItems.None, null, optionsCount: 1,
                custom);
            return;
        }

        // Set before Buy, so that an answer arriving during the call clears it and is not
        // overwritten afterwards.
        m_purchaseInFlight = true;
        RefreshSpinButton();
        bool isAsked = OfferPurchaseFlow.Buy(
            context, productId, success => OnPurchaseComplete(productId, success),
            step, OfferItems.None, null, optionsCount: 1, custom);
        if (!isAsked) Hub.ShowPurchaseFailedUI(true);
    }

    /// <summary>
    /// The shop announces the outcome. A spin that comes while the screen is closed waits for the next opening.
    /// </summary>
    void OnPurchaseComplete(string productId, bool success)
    {
        // Cleared before the early return, so that an answer to a closed screen doesn't leave the
        // purchase open. The pending win itself stays with the service.
        m_purchaseInFlight = false;
        if (this == null || !IsOpen || IsClosing) return;
        if (success && !Feature.HasPendingPresentation)
        {
            Log.Warning($"{LogTag} purchase of '{productId}' completed but no spin is waiting to be presented. "
                + "Check that the product has an IsPushTheTempo manifest entry.");
        }

        // A failed purchase normally leaves nothing to present, so the refresh just brings the
        // button back.
        if (Feature.HasPendingPresentation && !m_chaseRunning) Present(initialDelay: 0);
        else Guard(Refresh);
    }
}
