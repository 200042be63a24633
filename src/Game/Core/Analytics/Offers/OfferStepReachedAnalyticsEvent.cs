/*
 * Builds offer_step_reached for OfferAnalytics.SendStepReached, with the step's type and target.
 */
namespace Core.Analytics.Offers;

public sealed class OfferStepReachedAnalyticsEvent : OfferAnalyticsEvent
{
    public OfferStepReachedAnalyticsEvent(
        OfferContext ctx, int stepNumber, string? stepType, long? target, string? adAttemptId, OfferCustomParams? custom)
        : base(ctx, custom)
    {
        // Required here, while the claimed and purchase events accept a null step number.
        AddParameter(new("step_number", stepNumber));
        AddParameter(new("step_type", stepType ?? "free"));
        AddParameter(EventParameter.NullableInt("target", target));
        AddIfPresent("ad_attempt_id", adAttemptId);
    }

    public override string event_name => "offer_step_reached";
}
