/*
 * Builds and sends the analytics events of an offer, from its start through each step reached to
 * its expiry and settlement. The other parts of the service call the Send methods after changing
 * the state, since ids, variant and progress are read at the moment of sending. LifecycleCustom
 * supplies the parameters that these events share, and callers append their own. Screens report
 * through the Notify methods.
 */
using Core.Analytics;
using Core.Analytics.Offers;

namespace Core.LiveOps.StepOffer;

/// <summary>The analytics events of an offer's life.</summary>
public sealed partial class StepOfferService : ILiveOpsOffer
{
    readonly OfferViewReport m_resultsView = new();

    /// <summary>
    /// Variant and version, such as classic_v2. The ad version is an index from 0, so remote ad
    /// ladder version 1 gives daily_ad_v0. An offer on record uses its saved version; without one,
    /// the version in force is named.
    /// </summary>
    public string OfferId
    {
        get
        {
            int version = State.ContentVersion;
            if (!State.HasEvent) EffectiveLadder(ActiveVariant, out version);
            return $"{VariantName(ActiveVariant)}_v{version}";
        }
    }

    public OfferContext AnalyticsContext => new(FeatureKey, State.HasEvent ? EventId : null, OfferId);

    /// <summary>
    /// Held in memory by SendSettled, so that a results screen opened with no offer on record can
    /// still name the settled one.
    /// </summary>
    public OfferContext LastSettledContext { get; private set; }

    public OpenCause LastOpenCause { get; private set; }

    public static string VariantName(StepOfferVariant variant) => variant == StepOfferVariant.DailyAd ? "daily_ad" : "classic";

    /// <summary>
    /// A video step counts as free, as does an index outside the ladder, because GetStepKind
    /// answers Free for it.
    /// </summary>
    public string StepTypeOf(int index) => GetStepKind(index) == StepOfferRewardKind.IAP ? "paid" : "free";

    public OfferCustomParams ProgressCustom() => LifecycleCustom().Add("claimed_steps", GetEffectiveProgress());

    public void NotifyScreenOpened(OpenCause openCause) => LastOpenCause = openCause;

    public void NotifyResultsOpened() =>
        m_resultsView.Opened(State.HasEvent ? AnalyticsContext : LastSettledContext, OfferViewReport.Results, OpenCause.Auto,
            ProgressCustom());

    public void NotifyResultsClosed() => m_resultsView.Closed();

    OfferCustomParams LifecycleCustom() =>
        State.HasEvent ? OfferCustomParams.Create().Add("variant", VariantName(State.Variant)) : OfferCustomParams.Create();

    /// <summary>
    /// For an offer repaired on load, both events carry the migrated mark. A settled offer sends
    /// just the first, as it has no step left to reach.
    /// </summary>
    void SendInstanceStarted(bool migrated)
    {
        OfferAnalytics.SendStarted(AnalyticsContext,
            Marked(LifecycleCustom().Add("step_count", StepCount).Add("duration_ms", EndMs - StartMs)));
        if (!State.Settled) SendCurrentStepReached(Marked(LifecycleCustom()));

        OfferCustomParams Marked(OfferCustomParams custom) => migrated ? custom.Add("migrated", true) : custom;
    }

    void SendCurrentStepReached(OfferCustomParams custom)
    {
        // The index is -1 once all steps are claimed, and then no event is sent.
        if (GetCurrentStepIndex() is >= 0 and var index)
            OfferAnalytics.SendStepReached(AnalyticsContext, index, StepTypeOf(index), target: null, custom);
    }

    void SendExpired() => OfferAnalytics.SendExpired(AnalyticsContext, ProgressCustom());

    void SendSettled(string reason, int pendingRewardCount)
    {
        // Stored before sending, while the state still describes the offer.
        LastSettledContext = AnalyticsContext;
        OfferAnalytics.SendSettled(LastSettledContext, reason, pendingRewardCount, ProgressCustom());
    }
}
