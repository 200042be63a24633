/*
 * Builds offer_settled for OfferAnalytics.SendSettled, with the reason and the number of rewards
 * still pending.
 */
namespace Core.Analytics.Offers;

public sealed class OfferSettledAnalyticsEvent : OfferAnalyticsEvent
{
    public OfferSettledAnalyticsEvent(OfferContext ctx, string? reason, int pendingRewardCount, OfferCustomParams? custom)
        : base(ctx, custom)
    {
        // A null reason is reported as "expired".
        AddParameter(new("reason", reason ?? "expired"));
        AddParameter(new("pending_reward_count", pendingRewardCount));
    }

    public override string event_name => "offer_settled";

    public override bool HighPriority => true;
}
