using Core.Analytics;
using Core.Analytics.LiveOps;
using Core.Analytics.Offers;
using DorvoBrumo.IAP;

namespace Core.LiveOps.ProgressOffer;

/// <summary>The analytics events of an offer, which is reported as an event too, and of its screens.</summary>
sealed class ProgressOfferReports(ProgressOfferService offer)
{
    readonly OfferViewReport m_screenView = new(), m_resultsView = new();
    readonly LiveOpsViewReport m_resultsPopup = new(OfferViewReport.Results);

    LiveOpsViewReport? m_screenPopup;

    public bool IsScreenOpen => m_screenView.IsOpen;

    ProgressOfferState State => offer.State;

    OfferContext OfferContext => offer.AnalyticsContext;

    LiveOpsContext EventContext =>
        new(offer.FeatureKey, State.EventId, Variant: LiveOpsVariants.ProgressOffer(offer.ActiveVariantIsPayer));

    int ClaimableCount => offer.GetClaimableStages().Count;

    int OwedCount => offer.Purchased ? ClaimableCount : 0;

    OfferCustomParams Standing => OfferCustomParams.Create()
        .Add("purchased", offer.Purchased).Add("progress", offer.Progress).Add("claimed_count", State.ClaimedStages.Count);

    public void ScreenOpened(OpenCause cause)
    {
        var (view, autoReason) = offer.NeedsStartIntro ? (OfferViewReport.Intro, "intro")
            : offer.HasPendingClaims ? (OfferViewReport.Results, "pending_claims")
            : (OfferViewReport.Main, "daily_reshow");
        m_screenPopup = new LiveOpsViewReport(view);
        m_screenPopup.Opened(EventContext, cause, hasAnimation: false, Describe(LiveOpsParams.Create()));
        var custom = Describe(OfferCustomParams.Create());
        if (view != OfferViewReport.Results) OfferViewReport.Shown(OfferContext, cause, custom);
        m_screenView.Opened(OfferContext, view, custom);

        TBag Describe<TBag>(TBag bag) where TBag : EventParameterBag<TBag>, new() => bag
            .Add("progress", offer.Progress).Add("purchased", offer.Purchased).Add("claimable_count", ClaimableCount)
            .Add("reason", cause == OpenCause.Auto ? autoReason : null);
    }

    public void ScreenClosed(bool animationFinished)
    {
        m_screenPopup?.Closed(animationFinished);
        m_screenView.Closed();
    }

    public void ResultsOpened()
    {
        if (m_resultsView.IsOpen) return;
        int count = ClaimableCount;
        m_resultsPopup.Opened(
            EventContext, OpenCause.Auto, hasAnimation: true, LiveOpsParams.Create().Add("claimable_count", count));
        m_resultsView.Opened(
            OfferContext, OfferViewReport.Results, OpenCause.Auto, OfferCustomParams.Create().Add("claimable_count", count));
    }

    public void ResultsClosed()
    {
        m_resultsPopup.Closed();
        m_resultsView.Closed();
    }

    public void Started(bool migrated)
    {
        var liveOps = LiveOpsParams.Create().Add("is_first_instance", offer.IsFirstInstance)
            .Add("stage_count", offer.Track.StageCount).Add("max_progress", offer.MaxProgress)
            .Add("duration_ms", State.EndMs - State.StartMs).AddIfTrue("migrated", migrated);
        LiveOpsAnalytics.Start(EventContext, liveOps);
        LiveOpsAnalytics.Joined(EventContext, "auto", liveOps);
        OfferAnalytics.SendStarted(OfferContext, OfferCustomParams.Create()
            .Add("payer_variant", State.PayerVariant).Add("first_instance", offer.IsFirstInstance).AddIfTrue("migrated", migrated));
    }

    public void Won(int completedLevel, List<int> reachedStages)
    {
        LiveOpsAnalytics.Progress(EventContext, offer.Progress, 1, CurrentAttempt.Id,
            LiveOpsParams.Create().Add("completed_level", completedLevel).Add("purchased", offer.Purchased));
        foreach (int index in reachedStages)
        {
            LiveOpsAnalytics.StepReached(EventContext, $"stage_{index}", index, "step", offer.Track.Stages[index].Requirement,
                LiveOpsParams.Create().Add("purchased", offer.Purchased));
        }
    }

    public void Purchased(PurchaseDelivery delivery) => Purchased(delivery, OfferContext, offer.Track, offer.Progress);

    /// <summary>Once for each payment, also if its track takes several offers.</summary>
    public void Purchased(PurchaseDelivery delivery, OfferContext context, ProgressOfferTrack track, int progress) =>
        OfferAnalytics.SendPurchased(context, delivery, null, OfferItems.None, OfferCustomParams.Create()
            .Add("stage_count", track.StageCount).Add("max_coins", track.TotalCoins).Add("progress", progress));

    public void Refused(PurchaseDelivery delivery, string reason) => OfferAnalytics.SendPurchaseFailed(
        OfferContext.WithOfferId(delivery.ProductId), delivery.PurchaseGuid, delivery.ProductId, "validation", reason);

    public void Claimed(ProgressOfferStage stage, bool isAutoClaim, string grantId) => OfferAnalytics.SendStepClaimed(
        OfferContext, stage.Index, "paid", OfferItems.FromRewards(stage.Rewards), isAutoClaim, grantId, OfferCustomParams.Create()
            .Add("requirement", stage.Requirement).Add("progress", offer.Progress).Add("ended", offer.IsEnded));

    public void Expired() => OfferAnalytics.SendExpired(OfferContext, Standing.Add("claimable_count", OwedCount));

    /// <summary>An offer that owes stages at its end is settled then.</summary>
    public void SettledAtEnd() =>
        OfferAnalytics.SendSettled(OfferContext, "expired", OwedCount, Standing.Add("claimable_count", OwedCount));

    public void Settled(string reason) => OfferAnalytics.SendSettled(OfferContext, reason, OwedCount, Standing);

    public void Completed(string outcome)
    {
        int? lastStep = offer.Track.Stages.Where(stage => stage.Requirement <= offer.Progress)
            .Max(static stage => (int?)stage.Index);
        LiveOpsAnalytics.Completed(EventContext, offer.IsEnded, outcome, userRank: null, offer.Progress, lastStep,
            rewardsGrantedHere: null, rewardPending: OwedCount > 0, grantId: null, LiveOpsParams.Create()
                .Add("purchased", offer.Purchased).Add("claimed_count", State.ClaimedStages.Count)
                .Add("is_first_instance", offer.IsFirstInstance));
    }
}
