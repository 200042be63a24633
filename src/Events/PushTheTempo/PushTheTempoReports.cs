using Core.Analytics;
using Core.Analytics.LiveOps;
using Core.Analytics.Offers;
using Core.Economy;
using Core.Gameplay;
using DorvoBrumo.IAP;

namespace Core.LiveOps.PushTheTempo;

/// <summary>The analytics events of a board, which is both an event and an offer, and of its screens.</summary>
sealed class PushTheTempoReports(PushTheTempoService wheel)
{
    readonly OfferViewReport m_offerView = new();

    LiveOpsViewReport? m_screenView, m_resultsView;

    public OpenCause LastOpenCause { get; private set; }

    public string LastOpenViewType { get; private set; } = OfferViewReport.Main;

    PushTheTempoState State => wheel.State;

    OfferContext OfferContext => wheel.AnalyticsContext;

    LiveOpsContext EventContext => new(wheel.FeatureKey, wheel.EventId,
        Variant: wheel.HasEvent ? LiveOpsVariants.PushTheTempo(wheel.Slot, wheel.IsDebugEvent) : null);

    LiveOpsParams PopupParams => LiveOpsParams.Create()
        .Add("spin_count", wheel.SpinCount).Add("remaining_tiles", wheel.RemainingTileCount)
        .Add("banked_count", wheel.BankedRewardCount).Add("ended", wheel.IsEnded);

    LiveOpsParams ResultsParams =>
        LiveOpsParams.Create().Add("banked_count", wheel.BankedRewardCount).Add("settled", wheel.HasUnseenResults);

    int LastWonIndex => State.WonTileIndices[^1];

    public void ScreenOpened(OpenCause cause)
    {
        if (!wheel.HasEvent || m_screenView != null) return;
        LastOpenCause = cause;
        LastOpenViewType = wheel.NeedsStartIntro ? OfferViewReport.Intro
            : wheel.HasUnseenResults ? OfferViewReport.Results : OfferViewReport.Main;
        m_screenView = new LiveOpsViewReport(LastOpenViewType);
        m_screenView.Opened(EventContext, cause, wheel.HasPendingPresentation, PopupParams);
        var custom = OfferCustomParams.Create().Add("spin_count", wheel.SpinCount)
            .Add("remaining_tiles", wheel.RemainingTileCount).Add("next_spin_free", wheel.IsNextSpinFree);
        m_offerView.Opened(OfferContext, LastOpenViewType, custom);
        if (wheel.HasActiveEvent) OfferViewReport.Shown(OfferContext, cause, custom);
    }

    public void ScreenClosed(bool animationFinished)
    {
        m_screenView?.Closed(animationFinished, PopupParams);
        m_screenView = null;
        m_offerView.Closed();
    }

    public void ResultsOpened()
    {
        if (!wheel.HasEvent || m_resultsView != null) return;
        m_resultsView = new LiveOpsViewReport(OfferViewReport.Results);
        m_resultsView.Opened(EventContext, OpenCause.Auto, hasAnimation: true, ResultsParams);
    }

    public void ResultsClosed()
    {
        m_resultsView?.Closed(animationFinished: true, ResultsParams);
        m_resultsView = null;
    }

    public void Started(bool migrated)
    {
        LiveOpsAnalytics.Start(EventContext, LiveOpsParams.Create().Add("tile_count", wheel.TileCount)
            .Add("slot", wheel.Slot + 1).Add("shuffled", State.BoardShuffled)
            .Add("round_product_count", State.RoundProductIds.Count).Add("debug", wheel.IsDebugEvent)
            .AddIfTrue("migrated", migrated));
        LiveOpsAnalytics.Joined(EventContext, "auto",
            LiveOpsParams.Create().Add("slot", wheel.Slot + 1).AddIfTrue("migrated", migrated));
        OfferAnalytics.SendStarted(OfferContext, OfferCustomParams.Create().Add("tile_count", wheel.TileCount)
            .Add("shuffled", State.BoardShuffled).AddIfTrue("migrated", migrated));
    }

    public void Spun(bool isFree, string? productId)
    {
        var spin = LiveOpsParams.Create().Add("spin_number", wheel.SpinCount).Add("tile_index", LastWonIndex)
            .Add("is_free", isFree).Add("product_id", productId);
        LiveOpsAnalytics.Progress(EventContext, wheel.SpinCount, delta: 1, LevelController.SessionId,
            WithLastReward(spin).Add("remaining_tiles", wheel.RemainingTileCount));
        LiveOpsAnalytics.StepReached(EventContext, $"tile_{LastWonIndex}", LastWonIndex, "step", wheel.SpinCount,
            WithLastReward(LiveOpsParams.Create()));
    }

    public void Purchased(PurchaseDelivery delivery) =>
        OfferAnalytics.SendPurchased(OfferContext, delivery, wheel.SpinCount - 1, OfferItems.None,
            WithLastReward(OfferCustomParams.Create().Add("spin_number", wheel.SpinCount).Add("tile_index", LastWonIndex))
                .Add("remaining_tiles", wheel.RemainingTileCount));

    public void Carried(string? productId, PurchaseDelivery? delivery, string reason) =>
        OfferAnalytics.SendPurchaseFailed(OfferContext, delivery?.PurchaseGuid, productId, "validation", "orphaned:" + reason,
            OfferCustomParams.Create().Add("carried", true).Add("pending_paid_spins", wheel.PendingPaidSpins)
                .Add("purchase_origin", delivery?.Origin.ToContractString()));

    public void Settled(bool expired)
    {
        LiveOpsAnalytics.Completed(EventContext, expired, expired ? "expired" : "completed", userRank: null, wheel.SpinCount,
            lastStep: wheel.SpinCount > 0 ? wheel.SpinCount - 1 : null, rewardsGrantedHere: null, wheel.HasBankedRewards,
            grantId: null, SpinCounts<LiveOpsParams>().Add("banked_count", wheel.BankedRewardCount).Add("slot", wheel.Slot + 1));
        if (expired) OfferAnalytics.SendExpired(OfferContext, SpinCounts<OfferCustomParams>());
        OfferAnalytics.SendSettled(OfferContext, expired ? "expired" : "all_steps_claimed", wheel.BankedRewardCount,
            SpinCounts<OfferCustomParams>());
    }

    public void Cancelled() => OfferAnalytics.SendSettled(OfferContext, "cancelled", wheel.BankedRewardCount,
        OfferCustomParams.Create().Add("debug", true).Add("spin_count", wheel.SpinCount));

    public void Claimed(string sourceId, bool isAutoClaim, List<Reward> rewards, List<int> tileIndices) =>
        LiveOpsAnalytics.StepCompleted(EventContext, sourceId, State.LastClaimFrom, "step", isAutoClaim, rewards,
            State.LastClaimGrantId,
            LiveOpsParams.Create().Add("spins_claimed", tileIndices.Count).Add("from_win_index", State.LastClaimFrom)
                .Add("to_win_index", State.LastClaimTo).Add("tile_indices", string.Join(',', tileIndices)));

    T WithLastReward<T>(T bag) where T : EventParameterBag<T>, new() =>
        bag.Add("reward_type", ResourceNames.ForReport(wheel.Tiles[LastWonIndex].ResourceType))
            .Add("reward_amount", wheel.Tiles[LastWonIndex].Amount);

    T SpinCounts<T>() where T : EventParameterBag<T>, new() =>
        new T().Add("spin_count", wheel.SpinCount).Add("paid_spin_count", wheel.PaidSpinCount);
}
