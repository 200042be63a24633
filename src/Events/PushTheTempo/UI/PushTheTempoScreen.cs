using Core.Analytics.Offers;
using Core.Shop;
using Core.Texts;
using Core.UI;
using Engine.Maths;
using Engine.UI;
using Engine.UI.Events;
using Engine.UI.Widgets;
using Foundation.Audio;
using Foundation.Rendering;

namespace Core.LiveOps.PushTheTempo;

/// <summary>The wheel. It asks for spins and presents what the service has drawn; leaving it leads on to the claim.</summary>
public sealed class PushTheTempoScreen : LiveOpsPopup<PushTheTempoService>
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
    [Authored] PushTheTempoCharacterAnimController m_characterAnimController = null!;
    [Authored] PushTheTempoMusicController m_musicController = null!;

    /// <summary>A chase takes about this many times as many steps as the board has tiles.</summary>
    [Authored] int m_minLaps = 3;

    [Authored] float m_startStepDelay = 0.05f, m_endStepDelay = 0.45f;

    /// <summary>Maps the fraction of steps done to the fraction of the slowdown.</summary>
    [Authored] Curve m_stepDelayCurve = null!;

    [Authored] int m_landBlinkCount = 4;
    [Authored] float m_landBlinkInterval = 0.1f;
    [Authored] float m_allWonCloseDelaySeconds = 1;

    /// <summary>Delay before replaying a spin that the player didn't just ask for.</summary>
    [Authored] float m_replayStartDelay = 0.4f;

    [Authored] SfxAsset? m_spinStartSfx, m_tickSfx, m_tickSlowSfx, m_landSfx;

    /// <summary>Steps that take this long have the slow tick.</summary>
    [Authored] float m_slowTickThreshold = 0.2f;

    FPSRequestHandle m_fpsHandle;
    bool m_purchaseInFlight, m_closeHandled, m_configMismatchLogged, m_chaseRunning;

    /// <summary>The player has clicked during the chase: the light no longer slows down.</summary>
    bool m_isHurried;

    int m_lastLandedTile = -1, m_chaseTargetTile = -1;

    static bool IsCovered =>
        Hub.PurchaseCompletedUI.IsShown || Hub.PushTheTempoInfoUI.IsShown || Hub.PushTheTempoProbabilitiesUI.IsShown;

    bool IsBusy => m_chaseRunning || m_purchaseInFlight || Feature.HasPendingPresentation;

    public override void OnUpdate()
    {
        base.OnUpdate();
        m_isHurried |= m_chaseRunning && EventSystem.IsTapped;
    }

    [Callable]
    public void OnSpinButtonClicked()
    {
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
        m_closeHandled = true;
        Close();
    }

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
        m_fpsHandle.Dispose();
        bool animationFinished = !m_chaseRunning;
        SnapChaseToFinal();
        if (UIController.Instance != null)
        {
            Hub.PushTheTempoInfoUI.Close();
            Hub.PushTheTempoProbabilitiesUI.Close();
        }

        // Hidden from outside, it leaves the bank to the next return to the menu.
        if (!m_closeHandled)
        {
            Feature.NotifyScreenHidden(animationFinished);
            return;
        }

        Feature.NotifyScreenClosed(animationFinished);
        if (Feature.IsClaimDue && Feature.ParkPendingClaimRewards()) MenuFlows.Enqueue<PushTheTempoEndRewardSequence>(isForced: true);
    }

    protected override void Refresh()
    {
        if (!m_chaseRunning) RefreshBoard();
        if (!m_chaseRunning && !m_purchaseInFlight && (Feature.HasPendingPresentation || Feature.AreAllTilesWon))
            Present(m_replayStartDelay);
        RefreshSpinButton();
    }

    /// <summary>A win that the chase has yet to reach is shown as still to be had.</summary>
    static bool IsShownAsWon(int index) => Feature.IsTileWon(index) && !Feature.IsTileAwaitingPresentation(index);

    static void PlaySfx(SfxAsset? sfx) => SfxPlayer.Instance.PlaySfx(sfx, volumeScale: 1);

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

    void RefreshSpinButton()
    {
        bool isFree = Feature.IsNextSpinFree;

        // Whoever hurries the light by clicking mustn't order the next spin.
        m_spinButton.WaitsForRest = !isFree;
        if (m_passiveStateRoot.ActiveSelf != m_chaseRunning) PastLook.Keep(m_spinButtonRoot);
        m_spinButtonRoot.SetActive(Feature.HasPendingPresentation || Feature.CanSpin);
        m_activeStateRoot.SetActive(!m_chaseRunning);
        m_passiveStateRoot.SetActive(m_chaseRunning);
        if (Feature.HasPendingPresentation)
            m_passiveFreeText.Value =
                Loc.Get(Feature.IsCommittedSpinFree(Feature.PendingPresentationWinIndex) ? m_freeLocKey : m_useSpinLocKey);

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
        m_purchaseInFlight = false;
        if (this == null || !IsOpen || IsClosing) return;
        if (success && !Feature.HasPendingPresentation)
        {
            Log.Warning($"{LogTag} purchase of '{productId}' completed but no spin is waiting to be presented. "
                + "Check that the product has an IsPushTheTempo manifest entry.");
        }

        if (Feature.HasPendingPresentation && !m_chaseRunning) Present(initialDelay: 0);
        else Guard(Refresh);
    }

    void Present(float initialDelay)
    {
        m_chaseRunning = true;
        RefreshSpinButton();
        RunGuarded(() => DrainPresentationsAsync(Showing, initialDelay));
    }

    /// <returns>Whether the screen is still there.</returns>
    async Promise<bool> WaitAsync(float seconds, int showing)
    {
        await Promise.Wait(seconds);
        return IsStillShowing(showing);
    }

    async Promise DrainPresentationsAsync(int showing, float initialDelay)
    {
        // The shop's confirmation opens after the delivery. It and what else covers the wheel has to be closed before input is blocked.
        do await Promise.YieldBeforeLateUpdate();
        while (IsStillShowing(showing) && IsCovered);
        if (!IsStillShowing(showing)) return;

        using var block = UIInputBlocker.Instance.Block();
        if (initialDelay > 0 && !await WaitAsync(initialDelay, showing)) return;
        while (Feature.HasPendingPresentation)
        {
            await PlayChaseAsync(Feature.PeekPendingPresentationTile(), showing);
            if (!IsStillShowing(showing)) return;
            m_chaseTargetTile = -1;
            Feature.ConsumePendingPresentation();
            RefreshBoard();
        }

        if (Feature.AreAllTilesWon)
        {
            Feature.TryFinalizeEvent();
            if (!await WaitAsync(m_allWonCloseDelaySeconds, showing)) return;
            OnCloseClicked();
        }

        m_chaseRunning = false;
        RefreshSpinButton();
    }

    /// <summary>Shows a win: a light runs round the wheel, slows down and lands.</summary>
    async Promise PlayChaseAsync(int target, int showing)
    {
        int boardCount = Math.Min(Feature.TileCount, m_tiles.Count);
        var ring = Enumerable.Range(0, boardCount).Where(index => index == target || !IsShownAsWon(index)).ToList();
        if (!ring.Contains(target))
        {
            Log.Error($"{LogTag} won tile {target} has no view — skipping its chase.");
            return;
        }

        (m_chaseTargetTile, m_isHurried) = (target, false);
        m_characterAnimController.SetForSpinStart();
        PlaySfx(m_spinStartSfx);
        m_musicController.PlaySpin();

        int[] lights = PushTheTempoChase.Plan(ring, target, m_lastLandedTile, m_minLaps * boardCount);
        for (int step = 0; step < lights.Length - 1; step++)
        {
            float delay = m_isHurried ? DelayAt(0) : DelayAt(step / (lights.Length - 1f));
            m_tiles[lights[step]].SetLit(true);
            PlaySfx(delay >= m_slowTickThreshold && m_tickSlowSfx != null ? m_tickSlowSfx : m_tickSfx);
            if (!await WaitAsync(delay, showing)) return;
            m_tiles[lights[step]].SetLit(false);
        }

        m_lastLandedTile = target;
        await LandAsync(m_tiles[target], showing);
    }

    float DelayAt(float progress) => float.Lerp(MathF.Min(m_startStepDelay, m_endStepDelay),
        MathF.Max(m_startStepDelay, m_endStepDelay), Math.Clamp(m_stepDelayCurve.Evaluate(progress), 0, 1));

    async Promise LandAsync(PushTheTempoTileView view, int showing)
    {
        view.SetLit(true);
        for (int i = 0; i < m_landBlinkCount * 2; i++)
        {
            if (!await WaitAsync(m_landBlinkInterval, showing)) return;
            view.SetLit(!view.IsLit);
            if (view.IsLit) PlaySfx(m_tickSfx);
        }

        PlaySfx(m_landSfx);
        if (m_isHurried) m_musicController.CutSpin();
        m_characterAnimController.SetForSpinEnd();
        await view.PlayLandingPopAsync();
        if (!IsStillShowing(showing)) return;
        view.SetLit(false);
        view.SetWon(true, animate: true);
        await Promise.Wait(view.WonRevealDuration);
    }

    /// <summary>A chase that is cut short counts as presented. Tiles and character come to rest as they are switched off.</summary>
    void SnapChaseToFinal()
    {
        if (m_chaseTargetTile >= 0 && Feature.PeekPendingPresentationTile() == m_chaseTargetTile)
            Feature.ConsumePendingPresentation();
        (m_chaseRunning, m_chaseTargetTile) = (false, -1);
    }
}

/// <summary>Plans the path of the running light.</summary>
public static class PushTheTempoChase
{
    /// <summary>
    /// The tiles that light up one after the other, ending on the target. The path starts behind the last landing,
    /// and takes about as many steps however few tiles are left.
    /// </summary>
    /// <param name="ring">The places on the board that are still to be won, ascending; the target is one of them.</param>
    /// <param name="wantedSteps">Is rounded to whole laps.</param>
    public static int[] Plan(List<int> ring, int target, int lastLanded, int wantedSteps)
    {
        int count = ring.Count;
        if (count < 2) return [target];
        int start = Math.Max(0, ring.FindIndex(index => index > lastLanded));
        int distance = (ring.IndexOf(target) - start + count) % count;
        int steps = distance + count * Math.Max(0, (int)MathF.Round((wantedSteps - distance) / (float)count));
        return [.. Enumerable.Range(start, (steps > 0 ? steps : count) + 1).Select(position => ring[position % count])];
    }
}
