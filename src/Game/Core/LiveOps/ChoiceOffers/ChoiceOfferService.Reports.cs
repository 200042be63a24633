using Core.Analytics;
using Core.Analytics.Offers;
using DorvoBrumo.IAP;

namespace Core.LiveOps.ChoiceOffers;

/// <summary>The analytics events of an offer and its screens.</summary>
public abstract partial class ChoiceOfferService<TSelf, TState> : ILiveOpsOffer
{
    readonly OfferViewReport m_screenView = new(), m_resultsView = new();

    public OfferContext LastSettledContext { get; private set; }

    public OfferContext AnalyticsContext =>
        HasEvent ? new(Kind.OfferType, EventId, Goods.BuyAllProductId) : new(Kind.OfferType, null);

    /// <summary>The packages and Buy All.</summary>
    public int CardCount => Goods.Packages.Count + 1;

    protected virtual OfferCustomParams StartedCustom => OfferCustomParams.Create()
        .Add("trigger_level", State.TriggerLevel).Add("trigger_count", State.TriggerCount)
        .Add("duration_ms", State.EndMs - StartMs)
        .Add("debug", EventId.StartsWith(Kind.DebugEventIdPrefix, StringComparison.Ordinal));

    OfferCustomParams LifecycleCustom => OfferCustomParams.Create()
        .Add("auto_shown", State.AutoShown).Add("purchased", State.Purchased).Add("trigger_count", State.TriggerCount);

    public OfferCustomParams PackageCustom(string productId) =>
        OfferCustomParams.Create().Add("package", Goods.PackageLabelFor(productId));

    public void NotifyScreenOpened(OpenCause cause)
    {
        if (!HasEvent || m_screenView.IsOpen) return;
        var context = AnalyticsContext;
        m_screenView.Opened(context, AutoShown ? OfferViewReport.Main : OfferViewReport.Intro,
            OfferCustomParams.Create().Add("purchased", Purchased).Add("remaining_ms", RemainingMs));
        var cards = Goods.Packages.Select(static package => package.ProductId).Append(Goods.BuyAllProductId);
        foreach (var (slot, product) in cards.Index())
        {
            OfferAnalytics.SendShown(
                context.WithOfferId(NoneIfEmpty(product)), "popup", OfferTriggers.Of(cause), slot, CardCount,
                PackageCustom(product));
        }
    }

    /// <param name="triedProductId">What the player last tried to buy in this showing.</param>
    public void NotifyScreenClosed(string? triedProductId)
    {
        m_screenView.Closed(OfferCustomParams.Create().Add("purchased", Purchased || WasRecorded(triedProductId)));
        Tick();
    }

    public void NotifyResultsOpened() => m_resultsView.Opened(
        HasEvent ? AnalyticsContext : LastSettledContext, OfferViewReport.Results, PackageCustom(PurchasedProductId));

    public void NotifyResultsClosed() => m_resultsView.Closed();

    protected virtual OfferCustomParams PurchasedCustom(string productId) =>
        PackageCustom(productId).Add("after_expiry", IsEnded).Add("reward_count", State.GrantedRewards.Count);

    static string? NoneIfEmpty(string text) => text.Length > 0 ? text : null;

    static string FailureReason(ChoiceOfferPurchaseOutcome outcome) => outcome switch
    {
        ChoiceOfferPurchaseOutcome.AlreadyPurchased => "already_purchased",
        ChoiceOfferPurchaseOutcome.NoEvent => "no_active_instance",
        ChoiceOfferPurchaseOutcome.UnknownProduct => "unknown_product",
        _ => outcome.ToString(),
    };

    /// <summary>Fills in the analytics state of a record saved by a build that didn't report starts.</summary>
    void BackfillAnalytics()
    {
        if (!HasEvent || State.AnalyticsStartSent) return;
        State.AnalyticsStartSent = true;
        State.SettledEventSent |= State.Settled;
        Save();
        if (!State.Settled) OfferAnalytics.SendStarted(AnalyticsContext, StartedCustom.Add("migrated", true));
    }

    void OnExpired()
    {
        var (wasExpiredSent, wasSettledSent) = (State.ExpiredEventSent, State.SettledEventSent);
        State.ExpiredEventSent = State.SettledEventSent = true;
        Save();
        if (!wasExpiredSent) OfferAnalytics.SendExpired(AnalyticsContext, LifecycleCustom);
        if (!wasSettledSent) SendSettled("expired", LifecycleCustom);
        RaiseChanged();
    }

    void SendPurchased(string productId, PurchaseDelivery? delivery)
    {
        var custom = PurchasedCustom(productId);
        OfferAnalytics.SendPurchased(AnalyticsContext.WithOfferId(productId), delivery, stepNumber: null,
            OfferItems.FromShopRewards(State.GrantedRewards), custom);
        SendSettled("purchased", custom);
    }

    void SendPurchaseRefused(string productId, PurchaseDelivery delivery, ChoiceOfferPurchaseOutcome outcome) =>
        OfferAnalytics.SendPurchaseFailed(AnalyticsContext.WithOfferId(productId), delivery.PurchaseGuid, productId, "validation",
            FailureReason(outcome), PackageCustom(productId));

    void SendSettled(string reason, OfferCustomParams custom) =>
        OfferAnalytics.SendSettled(LastSettledContext = AnalyticsContext, reason, pendingRewardCount: 0, custom);
}
