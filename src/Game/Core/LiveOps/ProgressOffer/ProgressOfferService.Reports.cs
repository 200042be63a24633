using Core.Analytics;
using Core.Analytics.LiveOps;
using Core.Analytics.Offers;
using DorvoBrumo.IAP;

namespace Core.LiveOps.ProgressOffer;

/// <summary>
/// The analytics events of an offer and its screens. The saved flags make start, expiry and settlement go out once.
/// </summary>
public sealed partial class ProgressOfferService : ILiveOpsOffer
{
    readonly OfferViewReport m_screenView = new(), m_resultsView = new();
    readonly LiveOpsViewReport m_resultsPopup = new(OfferViewReport.Results);

    LiveOpsViewReport? m_screenPopup;

    public OfferContext AnalyticsContext =>
        new(FeatureKey, EventId, string.IsNullOrEmpty(State.PurchasedProductId) ? ProductId : State.PurchasedProductId);

    LiveOpsContext LiveOpsCtx => new(FeatureKey, EventId, Variant: LiveOpsVariants.ProgressOffer(ActiveVariantIsPayer));

    int OwedCount => Purchased ? GetClaimableStages().Count : 0;

    OfferCustomParams Standing => OfferCustomParams.Create()
        .Add("purchased", Purchased).Add("progress", Progress).Add("claimed_count", State.ClaimedStages.Count);

    /// <summary>Also marks the intro as seen.</summary>
    public void NotifyScreenOpened(OpenCause cause)
    {
        Tick();
        if (!IsFeatureEnabled || m_screenView.IsOpen) return;
        var (view, autoReason) = NeedsStartIntro ? (OfferViewReport.Intro, "intro")
            : HasPendingClaims ? (OfferViewReport.Results, "pending_claims")
            : (OfferViewReport.Main, "daily_reshow");
        m_screenPopup = new LiveOpsViewReport(view);
        m_screenPopup.Opened(LiveOpsCtx, cause, hasAnimation: false, Describe(LiveOpsParams.Create()));
        var custom = Describe(OfferCustomParams.Create());
        if (view != OfferViewReport.Results) OfferViewReport.Shown(AnalyticsContext, cause, custom);
        m_screenView.Opened(AnalyticsContext, view, custom);
        if (!NeedsStartIntro) return;
        if (IsFirstInstance) SetFirstInstanceConsumed(true);
        MarkStartIntroShown();

        TBag Describe<TBag>(TBag bag) where TBag : EventParameterBag<TBag>, new() => bag
            .Add("progress", Progress).Add("purchased", Purchased).Add("claimable_count", GetClaimableStages().Count)
            .Add("reason", cause == OpenCause.Auto ? autoReason : null);
    }

    public void NotifyScreenClosed(bool animationFinished)
    {
        m_screenPopup?.Closed(animationFinished);
        m_screenView.Closed();
    }

    public void NotifyResultsOpened()
    {
        if (!IsFeatureEnabled || m_resultsView.IsOpen) return;
        int count = GetClaimableStages().Count;
        m_resultsPopup.Opened(
            LiveOpsCtx, OpenCause.Auto, hasAnimation: true, LiveOpsParams.Create().Add("claimable_count", count));
        m_resultsView.Opened(
            AnalyticsContext, OfferViewReport.Results, OpenCause.Auto, OfferCustomParams.Create().Add("claimable_count", count));
    }

    public void NotifyResultsClosed()
    {
        m_resultsPopup.Closed();
        m_resultsView.Closed();
    }

    void ReportStarted(bool migrated)
    {
        var liveOps = LiveOpsParams.Create().Add("is_first_instance", IsFirstInstance).Add("stage_count", Track.StageCount)
            .Add("max_progress", MaxProgress).Add("duration_ms", EndMs - StartMs);
        var offer = OfferCustomParams.Create().Add("payer_variant", State.PayerVariant).Add("first_instance", IsFirstInstance);
        if (migrated) (liveOps, offer) = (liveOps.Add("migrated", true), offer.Add("migrated", true));
        LiveOpsAnalytics.Start(LiveOpsCtx, liveOps);
        LiveOpsAnalytics.Joined(LiveOpsCtx, "auto", liveOps);
        OfferAnalytics.SendStarted(AnalyticsContext, offer);
    }

    void ReportWin(int completedLevel, List<int> reached)
    {
        LiveOpsAnalytics.Progress(LiveOpsCtx, Progress, 1, CurrentAttempt.Id,
            LiveOpsParams.Create().Add("completed_level", completedLevel).Add("purchased", Purchased));
        foreach (int index in reached)
        {
            LiveOpsAnalytics.StepReached(LiveOpsCtx, $"stage_{index}", index, "step", Track.Stages[index].Requirement,
                LiveOpsParams.Create().Add("purchased", Purchased));
        }
    }

    void ReportPurchased(PurchaseDelivery delivery) =>
        OfferAnalytics.SendPurchased(AnalyticsContext, delivery, null, OfferItems.None,
        OfferCustomParams.Create().Add("stage_count", Track.StageCount).Add("max_coins", TotalCoinReward()).Add("progress",
            Progress));

    void ReportRefused(PurchaseDelivery delivery, string reason) => OfferAnalytics.SendPurchaseFailed(
        AnalyticsContext.WithOfferId(delivery.ProductId), delivery.PurchaseGuid, delivery.ProductId, "validation", reason);

    void ReportClaimed(ProgressOfferStage stage, bool isAutoClaim, string grantId) => OfferAnalytics.SendStepClaimed(
        AnalyticsContext, stage.Index, "paid", OfferItems.FromRewards(stage.Rewards), isAutoClaim, grantId,
        OfferCustomParams.Create().Add("requirement", stage.Requirement).Add("progress", Progress).Add("ended", IsEnded));

    /// <summary>An offer that owes stages is settled now, any other when it is completed.</summary>
    void ReportExpired()
    {
        bool settles = OwedCount > 0 && !State.SettledEventSent;
        (State.ExpiredEventSent, State.SettledEventSent) = (true, State.SettledEventSent || settles);
        Save();
        var standing = Standing.Add("claimable_count", OwedCount);
        OfferAnalytics.SendExpired(AnalyticsContext, standing);
        if (settles) OfferAnalytics.SendSettled(AnalyticsContext, "expired", OwedCount, standing);
    }

    void ReportCompleted(string outcome, string settleReason)
    {
        int? lastStep = Track.Stages.Where(stage => stage.Requirement <= Progress).Max(static stage => (int?)stage.Index);
        LiveOpsAnalytics.Completed(LiveOpsCtx, IsEnded, outcome, userRank: null, Progress, lastStep, rewardsGrantedHere: null,
            rewardPending: OwedCount > 0, grantId: null, LiveOpsParams.Create().Add("purchased", Purchased)
                .Add("claimed_count", State.ClaimedStages.Count).Add("is_first_instance", IsFirstInstance));
        if (State.SettledEventSent) return;
        State.SettledEventSent = true;
        Save();
        OfferAnalytics.SendSettled(AnalyticsContext, settleReason, OwedCount, Standing);
    }
}
