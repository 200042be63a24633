using Core.Analytics;
using Core.Analytics.Offers;
using DorvoBrumo.IAP;

namespace Core.LiveOps.OnePlusOneOffer;

/// <summary>The analytics events of a show and its screens.</summary>
public sealed partial class OnePlusOneOfferService : ILiveOpsOffer
{
    readonly OfferViewReport m_screenView = new(), m_resultsView = new();

    OfferContext m_lastSettledContext;

    public OfferContext AnalyticsContext => new(FeatureKey, EventId, ProductId.Length > 0 ? ProductId : null);

    OfferCustomParams LifecycleCustom => OfferCustomParams.Create()
        .Add("variant", State.Variant).Add("cycle_index", State.CycleIndex).Add("window_start_ms", State.WindowStartMs);

    /// <summary>Also marks the intro as seen.</summary>
    public void NotifyScreenOpened(OpenCause cause)
    {
        if (!State.HasEvent) return;
        string view = IsAwaitingFreeClaim
            ? OfferViewReport.Results
            : NeedsStartIntro ? OfferViewReport.Intro : OfferViewReport.Main;
        m_screenView.Opened(AnalyticsContext, view, cause);
        if (!NeedsStartIntro) return;
        State.IntroShown = true;
        Save();
    }

    public void NotifyScreenClosed() =>
        m_screenView.Closed(OfferCustomParams.Create().Add("purchased", Purchased).Add("free_claimed", FreeClaimed));

    public void NotifyResultsOpened() =>
        m_resultsView.Opened(State.HasEvent ? AnalyticsContext : m_lastSettledContext, OfferViewReport.Results, OpenCause.Auto);

    public void NotifyResultsClosed() => m_resultsView.Closed();

    bool ReportExpiredOnce(bool purchased)
    {
        if (State.ExpiredEventSent) return false;
        State.ExpiredEventSent = true;
        Save();
        OfferAnalytics.SendExpired(AnalyticsContext, LifecycleCustom.Add("purchased", purchased));
        return true;
    }

    void ReportSettled(string reason, int pendingRewardCount, OfferCustomParams custom)
    {
        m_lastSettledContext = AnalyticsContext;
        OfferAnalytics.SendSettled(AnalyticsContext, reason, pendingRewardCount, custom);
    }

    void ReportUnmatched(PurchaseDelivery delivery)
    {
        string? product = delivery.ProductId;
        string reason = !State.HasEvent
            ? "no_active_instance"
            : State.SellsProduct(product) ? "already_purchased" : "other_variant";
        if (!State.HasEvent)
            Log.Warning(
                $"{LogTag} purchase of '{product}' arrived with no show on record — granting the authored free "
                + "package directly.");
        else if (!State.SellsProduct(product))
        {
            Log.Warning($"{LogTag} purchase of '{product}' arrived while the show sells '{ProductId}' — "
                + "granting that SKU's free package directly.");
        }

        if (!delivery.IsRestore)
            OfferAnalytics.SendPurchaseFailed(AnalyticsContext.WithOfferId(product), delivery.PurchaseGuid, product,
                "validation", reason);
    }
}
