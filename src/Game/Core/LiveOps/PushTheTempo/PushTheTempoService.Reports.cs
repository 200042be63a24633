using Core.Analytics;
using Core.Analytics.LiveOps;
using Core.Analytics.Offers;
using Core.Economy;
using Core.Gameplay;
using DorvoBrumo.IAP;

namespace Core.LiveOps.PushTheTempo;

/// <summary>The analytics events of a board, which is both an event and an offer.</summary>
public sealed partial class PushTheTempoService : ILiveOpsOffer
{
    readonly OfferViewReport m_offerView = new();

    LiveOpsViewReport? m_screenView, m_resultsView;

    public OfferContext AnalyticsContext => new(FeatureKey, HasEvent ? EventId : null, OfferId);

    public string? OfferId => !HasEvent ? null : IsDebugEvent ? "debug" : PushTheTempoBundle.KeyForSlot(Slot);

    public OpenCause LastOpenCause { get; private set; }

    public string LastOpenViewType { get; private set; } = OfferViewReport.Main;

    LiveOpsContext LiveOpsCtx =>
        new(FeatureKey, EventId, Variant: HasEvent ? LiveOpsVariants.PushTheTempo(Slot, IsDebugEvent) : null);

    LiveOpsParams PopupParams => LiveOpsParams.Create().Add("spin_count", SpinCount).Add("remaining_tiles", RemainingTileCount)
        .Add("banked_count", BankedRewardCount).Add("ended", IsEnded);

    LiveOpsParams ResultsParams => LiveOpsParams.Create().Add("banked_count", BankedRewardCount).Add("settled", HasUnseenResults);

    int LastWonIndex => State.WonTileIndices[^1];

    public void NotifyScreenOpened(OpenCause cause)
    {
        if (!HasEvent || m_screenView != null) return;
        LastOpenCause = cause;
        LastOpenViewType =
            NeedsStartIntro ? OfferViewReport.Intro : HasUnseenResults ? OfferViewReport.Results : OfferViewReport.Main;
        m_screenView = new LiveOpsViewReport(LastOpenViewType);
        m_screenView.Opened(LiveOpsCtx, cause, HasPendingPresentation, PopupParams);
        var custom = OfferCustomParams.Create()
            .Add("spin_count", SpinCount).Add("remaining_tiles", RemainingTileCount).Add("next_spin_free", IsNextSpinFree);
        m_offerView.Opened(AnalyticsContext, LastOpenViewType, custom);
        if (HasActiveEvent) OfferViewReport.Shown(AnalyticsContext, cause, custom);
    }

    /// <summary>The player has left the screen, so a board that has ended is settled now.</summary>
    public void NotifyScreenClosed(bool animationFinished)
    {
        NotifyScreenHidden(animationFinished);
        if (HasEvent) Tick();
    }

    public void NotifyScreenHidden(bool animationFinished)
    {
        m_screenOpen = false;
        m_screenView?.Closed(animationFinished, PopupParams);
        m_screenView = null;
        m_offerView.Closed();
    }

    public void NotifyResultsOpened()
    {
        if (!HasEvent || m_resultsView != null) return;
        m_resultsView = new LiveOpsViewReport(OfferViewReport.Results);
        m_resultsView.Opened(LiveOpsCtx, OpenCause.Auto, hasAnimation: true, ResultsParams);
    }

    public void NotifyResultsClosed()
    {
        m_resultsView?.Closed(animationFinished: true, ResultsParams);
        m_resultsView = null;
    }

    T WithLastReward<T>(T bag) where T : EventParameterBag<T>, new() =>
        bag.Add("reward_type", ResourceNames.ForReport(Tiles[LastWonIndex].ResourceType))
            .Add("reward_amount", Tiles[LastWonIndex].Amount);

    T SpinCounts<T>() where T : EventParameterBag<T>, new() =>
        new T().Add("spin_count", SpinCount).Add("paid_spin_count", PaidSpinCount);

    void ReportStart(bool migrated)
    {
        LiveOpsAnalytics.Start(LiveOpsCtx, Marked(LiveOpsParams.Create().Add("tile_count", TileCount).Add("slot", Slot + 1)
            .Add("shuffled", State.BoardShuffled).Add("round_product_count", State.RoundProductIds.Count)
            .Add("debug", IsDebugEvent)));
        LiveOpsAnalytics.Joined(LiveOpsCtx, "auto", Marked(LiveOpsParams.Create().Add("slot", Slot + 1)));
        OfferAnalytics.SendStarted(
            AnalyticsContext,
            Marked(OfferCustomParams.Create().Add("tile_count", TileCount).Add("shuffled", State.BoardShuffled)));

        T Marked<T>(T bag) where T : EventParameterBag<T>, new() => migrated ? bag.Add("migrated", true) : bag;
    }

    void ReportSpin(bool isFree, string? productId)
    {
        var spin = LiveOpsParams.Create()
            .Add("spin_number", SpinCount).Add("tile_index", LastWonIndex).Add("is_free", isFree).Add("product_id", productId);
        LiveOpsAnalytics.Progress(
            LiveOpsCtx, SpinCount, delta: 1, LevelController.SessionId, WithLastReward(spin)
                .Add("remaining_tiles", RemainingTileCount));
        LiveOpsAnalytics.StepReached(
            LiveOpsCtx, $"tile_{LastWonIndex}", LastWonIndex, "step", SpinCount, WithLastReward(LiveOpsParams.Create()));
    }

    void ReportPurchase(PurchaseDelivery delivery) => OfferAnalytics.SendPurchased(
        AnalyticsContext, delivery, SpinCount - 1, OfferItems.None,
        WithLastReward(OfferCustomParams.Create().Add("spin_number", SpinCount).Add("tile_index", LastWonIndex))
            .Add("remaining_tiles", RemainingTileCount));

    void ReportCarried(string? productId, PurchaseDelivery? delivery, string reason) => OfferAnalytics.SendPurchaseFailed(
        AnalyticsContext, delivery?.PurchaseGuid, productId, "validation", "orphaned:" + reason,
        OfferCustomParams.Create().Add("carried", true).Add("pending_paid_spins", PendingPaidSpins)
            .Add("purchase_origin", delivery?.Origin.ToContractString()));

    void ReportSettled(bool expired)
    {
        LiveOpsAnalytics.Completed(LiveOpsCtx, expired, expired ? "expired" : "completed", userRank: null, SpinCount,
            lastStep: SpinCount > 0 ? SpinCount - 1 : null, rewardsGrantedHere: null, HasBankedRewards, grantId: null,
            SpinCounts<LiveOpsParams>().Add("banked_count", BankedRewardCount).Add("slot", Slot + 1));
        if (expired) OfferAnalytics.SendExpired(AnalyticsContext, SpinCounts<OfferCustomParams>());
        OfferAnalytics.SendSettled(
            AnalyticsContext, expired ? "expired" : "all_steps_claimed", BankedRewardCount, SpinCounts<OfferCustomParams>());
    }

    void ReportClaim(string sourceId, bool isAutoClaim, List<Reward> rewards, List<int> tileIndices) =>
        LiveOpsAnalytics.StepCompleted(LiveOpsCtx, sourceId, State.LastClaimFrom, "step", isAutoClaim, rewards,
            State.LastClaimGrantId,
            LiveOpsParams.Create().Add("spins_claimed", tileIndices.Count).Add("from_win_index", State.LastClaimFrom)
                .Add("to_win_index", State.LastClaimTo).Add("tile_indices", string.Join(',', tileIndices)));

    void SendCancelledIfUnsettled()
    {
        if (!IsUnsettled) return;
        OfferAnalytics.SendSettled(
            AnalyticsContext, "cancelled", BankedRewardCount, OfferCustomParams.Create().Add("debug", true)
                .Add("spin_count", SpinCount));
    }
}
