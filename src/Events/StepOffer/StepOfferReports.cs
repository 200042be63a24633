using Core.Analytics;
using Core.Analytics.Offers;
using DorvoBrumo.IAP;

namespace Core.LiveOps.StepOffer;

/// <summary>The analytics events of an offer's life, and of its results.</summary>
sealed class StepOfferReports(StepOfferService offer)
{
    readonly OfferViewReport m_resultsView = new();

    public OfferContext LastSettledContext { get; private set; }

    StepOfferState State => offer.State;

    OfferContext Context => offer.AnalyticsContext;

    public OfferCustomParams ProgressCustom() => Custom().Add("claimed_steps", offer.GetEffectiveProgress());

    public void ResultsOpened() => m_resultsView.Opened(State.HasEvent ? Context : LastSettledContext, OfferViewReport.Results,
        OpenCause.Auto, ProgressCustom());

    public void ResultsClosed() => m_resultsView.Closed();

    public void Started(bool migrated)
    {
        OfferAnalytics.SendStarted(Context, Custom().Add("step_count", offer.StepCount)
            .Add("duration_ms", State.EndMs - State.StartMs).AddIfTrue("migrated", migrated));
        if (!State.Settled) StepReached(Custom().AddIfTrue("migrated", migrated));
    }

    /// <summary>The next step has become the current one.</summary>
    public void StepReached() => StepReached(Custom());

    public void Claimed(int index, OfferItems items, bool isAutoClaim, string? grantId) =>
        SendClaimed(index, items, isAutoClaim, grantId, Custom());

    public void ClaimedByAd(int index, OfferItems items, string? grantId) =>
        SendClaimed(index, items, isAutoClaim: false, grantId,
            Custom().Add("claim_method", "ad").Add("ad_placement", StepOfferService.AdPlacement));

    public void Purchased(int index, PurchaseDelivery delivery, OfferItems items) =>
        OfferAnalytics.SendPurchased(Context, delivery, index, items, Custom());

    public void Refused(PurchaseDelivery delivery, string? productId, string? reason)
    {
        if (!delivery.IsRestore)
            OfferAnalytics.SendPurchaseFailed(Context, delivery.PurchaseGuid, productId, "validation", reason, Custom());
    }

    public void Expired() => OfferAnalytics.SendExpired(Context, ProgressCustom());

    public void Settled(string reason, int pendingRewardCount)
    {
        LastSettledContext = Context;
        OfferAnalytics.SendSettled(LastSettledContext, reason, pendingRewardCount, ProgressCustom());
    }

    OfferCustomParams Custom() => State.HasEvent
        ? OfferCustomParams.Create().Add("variant", StepOfferService.VariantName(State.Variant))
        : OfferCustomParams.Create();

    void StepReached(OfferCustomParams custom)
    {
        if (offer.GetCurrentStepIndex() is >= 0 and var index)
            OfferAnalytics.SendStepReached(Context, index, offer.StepTypeOf(index), target: null, custom);
    }

    void SendClaimed(int index, OfferItems items, bool isAutoClaim, string? grantId, OfferCustomParams custom) =>
        OfferAnalytics.SendStepClaimed(Context, index, offer.StepTypeOf(index), items, isAutoClaim, grantId, custom);
}
