using Core.Economy;
using Core.Texts;
using Core.UI;
using DorvoBrumo.Ads;
using Engine.UI;
using Engine.UI.Widgets;

namespace Core.LiveOps.WatchAndWinOffer;

/// <summary>
/// The day's ladder and the button for the next video. It keeps showing the day that it was opened with; closing it leads on to
/// the banked rewards.
/// </summary>
public sealed class WatchAndWinOfferScreen : LiveOpsPopup<WatchAndWinOfferService>
{
    [Authored] List<WatchAndWinOfferStepView> m_stepViews = [];
    [Authored] LocalizedText m_pitch = null!;
    [Authored] Button m_watchButton = null!;
    [Authored] CanvasGroup m_watchGroup = null!;
    [Authored] float m_watchUnavailableAlpha = 0.5f;

    /// <summary>Closes the screen, too. It covers the watch button when only the bank is left.</summary>
    [Authored] SceneObject m_collectButton = null!;

    [Authored] RewardCopies m_rewardCopies = null!;
    [Authored] float m_preClaimDelaySeconds = 0.1f, m_delayBetweenRewards = 0.15f;
    [Authored] Rect m_progressFill = null!;
    [Authored] float m_fillTweenDuration = 0.45f;
    [Authored] JTEase m_fillTweenEase = JTEase.OutQuad;

    /// <summary>Of the day that is drawn, which may be over by the time its last video is paid out.</summary>
    readonly List<(int Ads, float X)> m_nodes = [];

    WatchAndWinOfferView? m_view;
    string? m_renderedEventId;
    bool m_wasClosedByPlayer;

    /// <summary>From the tap until the payout is over. The ladder isn't redrawn meanwhile.</summary>
    bool m_claimSequenceRunning;

    TweenHandle m_fillTween;

    protected override bool StaysWhenSwitchedOff => m_claimSequenceRunning;

    /// <summary>A day that is over leaves its bank, to which the screen leads on.</summary>
    protected override bool IsRoundGone => base.IsRoundGone && !Feature.HasBankedRewards;

    protected override long ShownRemainingMs => ShowsCurrentDay ? Feature.RemainingMs : 0;

    bool ShowsCurrentDay => Feature.HasActiveEvent && (m_renderedEventId == null || m_renderedEventId == Feature.EventId);

    /// <summary>The bar reaches each node just when its videos are watched, and moves evenly between them.</summary>
    /// <param name="nodes">The videos that each needs, and its distance from the bar's start.</param>
    public static float FillWidthForAds(IEnumerable<(int Ads, float X)> nodes, int adsWatched)
    {
        (int Ads, float X) passed = (0, 0);
        foreach (var node in nodes)
        {
            if (adsWatched < node.Ads)
                return float.Lerp(passed.X, node.X, (float)(adsWatched - passed.Ads) / (node.Ads - passed.Ads));
            passed = node;
        }

        return passed.X;
    }

    [Callable]
    public void OnCloseClicked()
    {
        m_wasClosedByPlayer = true;
        Feature.NotifyScreenClosed();
        Close();
    }

    [Callable]
    public void OnWatchClicked()
    {
        if (m_claimSequenceRunning || IsClosing) return;
        string attempt = AppLovinMaxService.NewAdAttemptId();
        if (!ShowsCurrentDay) Hub.ShowWarningText(Loc.Get("live_ops.offer_has_expired"));
        else if (Hub.RequireRewardedAd(WatchAndWinOfferService.AdPlacement, attempt) && Feature.BeginAd(attempt, m_view?.ViewId))
            RunGuarded(() => WatchAsync(attempt));
    }

    public override void OnUpdate()
    {
        base.OnUpdate();

        // Opened without a day.
        if (m_renderedEventId == null) OnCloseClicked();
    }

    protected override void OnOpen()
    {
        (m_renderedEventId, m_claimSequenceRunning, m_wasClosedByPlayer) = (null, false, false);
        base.OnOpen();
    }

    protected override void OnClosed()
    {
        base.OnClosed();
        m_fillTween.Kill();
        Feature.CloseView(m_view);
        m_view = null;
        if (m_wasClosedByPlayer) MenuFlows.Enqueue<WatchAndWinOfferEndRewardSequence>(isForced: true);
    }

    protected override void Refresh()
    {
        if (ShowsCurrentDay)
        {
            Feature.MarkOpened();
            m_view ??= Feature.OpenMainView();
            if (!m_claimSequenceRunning) RenderLadder();
        }

        bool isMoreToWatch = ShowsCurrentDay && Feature.AdsWatched < Feature.TotalAdsRequired;
        m_pitch.Key = isMoreToWatch ? "watch_and_win_offer.pitch" : "watch_and_win_offer.the_end";
        bool canWatch = Feature.CanWatchAd && ShowsCurrentDay && !m_claimSequenceRunning;
        m_watchButton.Interactable = m_watchGroup.BlocksTouches = canWatch;
        m_watchGroup.Alpha = canWatch ? 1 : m_watchUnavailableAlpha;
        m_collectButton.SetActive(!canWatch && !m_claimSequenceRunning && Feature.HasBankedRewards);
    }

    void RenderLadder()
    {
        m_renderedEventId = Feature.EventId;
        foreach (var (index, view) in m_stepViews.Index())
        {
            view.Owner.SetActive(index < Feature.StepCount);
            int required = Feature.GetStepAdsRequired(index);
            if (view.Owner.ActiveSelf)
                view.Bind(required, Feature.GetStepRewards(index), Feature.AdsWatched >= required, Feature.IsStepClaimed(index));
        }

        MeasureNodes();
        ApplyFill(Feature.AdsWatched, animate: false);
    }

    async Promise WatchAsync(string attempt)
    {
        var (showing, payout) = (Showing, WatchAndWinOfferAdPayout.None);
        m_claimSequenceRunning = true;
        Refresh();
        await Hub.WatchRewardedAdAsync(
            WatchAndWinOfferService.AdPlacement, [], () => payout = Feature.RegisterAdWatched(), attempt);
        Feature.CancelAd();
        if (IsStillShowing(showing) && payout.Credited && payout.EventId == m_renderedEventId) await PlayPayoutAsync(payout);
        if (!IsStillShowing(showing)) return;
        m_claimSequenceRunning = false;
        OnServiceChanged();
    }

    async Promise PlayPayoutAsync(WatchAndWinOfferAdPayout payout)
    {
        using var block = UIInputBlocker.Instance.Block();
        int showing = Showing;
        ApplyFill(payout.AdsWatched, animate: true);
        await Promise.Wait(m_fillTweenDuration);
        foreach (var (order, step) in payout.ClaimedSteps.Index())
        {
            await Promise.Wait(order == 0 ? m_preClaimDelaySeconds : m_delayBetweenRewards);
            if (!IsStillShowing(showing) || step >= m_stepViews.Count) return;
            m_stepViews[step].PlayClaimVisuals();
            m_rewardCopies.Play(Reward.ToRewards(payout.ClaimedRewards[order]), _ => m_stepViews[step].RewardAnchor);
        }
    }

    void MeasureNodes()
    {
        m_nodes.Clear();
        foreach (var (index, view) in m_stepViews.Take(Feature.StepCount).Index())
            m_nodes.Add((Feature.GetStepAdsRequired(index), m_progressFill.Owner.ToLocal(view.ProgressAnchor).X));
    }

    void ApplyFill(int adsWatched, bool animate)
    {
        var size = m_progressFill.SizeDelta with { X = Math.Max(0, FillWidthForAds(m_nodes, Math.Max(0, adsWatched))) };
        m_fillTween.Kill();
        if (animate) m_fillTween = m_progressFill.JTSizeDelta(size, m_fillTweenDuration, m_fillTweenEase);
        else m_progressFill.SizeDelta = size;
    }
}
