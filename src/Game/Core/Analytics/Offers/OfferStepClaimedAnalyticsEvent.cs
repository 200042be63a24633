/*
 * Builds offer_step_claimed for OfferAnalytics.SendStepClaimed, with the items received and
 * whether the claim was automatic.
 */
namespace Core.Analytics.Offers;

public sealed class OfferStepClaimedAnalyticsEvent : OfferAnalyticsEvent
{
    public OfferStepClaimedAnalyticsEvent(
        OfferContext ctx, int? stepNumber, string? stepType, OfferItems items, bool isAutoClaim, string? grantId, string?
        adAttemptId, OfferCustomParams? custom)
        : base(ctx, custom)
    {
        AddParameter(EventParameter.NullableInt("step_number", stepNumber));
        // Null becomes "free", as in offer_step_reached, so that both events name an untyped step
        // alike.
        AddParameter(new("step_type", stepType ?? "free"));
        AddItems("claimed", items);
        AddParameter(new("is_auto_claim", isAutoClaim));
        // Null is sent as an empty string here, but passed on as null in offer_purchased.
        AddParameter(new("grant_id", grantId ?? ""));
        AddIfPresent("ad_attempt_id", adAttemptId);
    }

    public override string event_name => "offer_step_claimed";

    public override bool HighPriority => true;
}
