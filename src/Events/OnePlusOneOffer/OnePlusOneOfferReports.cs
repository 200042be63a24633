using Core.Analytics;
using Core.Analytics.Offers;
using DorvoBrumo.IAP;

namespace Core.LiveOps.OnePlusOneOffer;

/// <summary>The analytics events of a show and its screens.</summary>
sealed class OnePlusOneOfferReports(OnePlusOneOfferService offer)
{
    const string FreeStepType = "bonus";

    readonly OfferViewReport m_screen = new(), m_results = new();
    OfferContext m_lastSettled;

    OnePlusOneOfferState State => offer.State;

    OfferContext Context => offer.AnalyticsContext;

    OfferCustomParams LifecycleCustom => OfferCustomParams.Create()
        .Add("variant", State.Variant).Add("cycle_index", State.CycleIndex).Add("window_start_ms", State.WindowStartMs);

    public void ScreenOpened(string view, OpenCause cause) => m_screen.Opened(Context, view, cause);

    public void ScreenClosed() => m_screen.Closed(
        OfferCustomParams.Create().Add("purchased", offer.Purchased).Add("free_claimed", offer.FreeClaimed));

    public void ResultsOpened() =>
        m_results.Opened(State.HasEvent ? Context : m_lastSettled, OfferViewReport.Results, OpenCause.Auto);

    public void ResultsClosed() => m_results.Closed();

    /// <param name="isMigrated">The show was saved by a version that didn't report it.</param>
    public void Started(bool isMigrated) =>
        OfferAnalytics.SendStarted(Context, LifecycleCustom.AddIfTrue("migrated", isMigrated));

    public void Bought(PurchaseDelivery delivery, bool afterExpiry) =>
        OfferAnalytics.SendPurchased(Context, delivery, stepNumber: 0, OfferItems.FromShopRewards(offer.PaidRewards),
            OfferCustomParams.Create().Add("after_expiry", afterExpiry));

    /// <summary>A purchase that the show on record doesn't sell, or has sold already.</summary>
    public void PurchaseUnmatched(PurchaseDelivery delivery, string reason) => OfferAnalytics.SendPurchaseFailed(
        Context.WithOfferId(delivery.ProductId), delivery.PurchaseGuid, delivery.ProductId, "validation", reason);

    public void FreeReached() =>
        OfferAnalytics.SendStepReached(Context, OnePlusOneOfferService.FreeStep, FreeStepType, target: null);

    public void FreePaid(bool byExpiry) => OfferAnalytics.SendStepClaimed(Context, OnePlusOneOfferService.FreeStep, FreeStepType,
        OfferItems.FromShopRewards(offer.FreeRewards), byExpiry, State.FreeGrantId);

    public void Expired(bool purchased) => OfferAnalytics.SendExpired(Context, LifecycleCustom.Add("purchased", purchased));

    public void Settled(string reason, int pendingRewardCount) => Settled(reason, pendingRewardCount, LifecycleCustom);

    public void SettledByExpiry(int pendingRewardCount) => Settled("expired", pendingRewardCount,
        LifecycleCustom.Add("purchased", offer.Purchased).Add("free_claimed", offer.FreeClaimed));

    void Settled(string reason, int pendingRewardCount, OfferCustomParams custom)
    {
        m_lastSettled = Context;
        OfferAnalytics.SendSettled(Context, reason, pendingRewardCount, custom);
    }
}
