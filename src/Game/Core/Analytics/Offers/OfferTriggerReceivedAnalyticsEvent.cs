/*
 * Builds offer_trigger_received for OfferAnalytics.SendTriggerReceived; a null trigger is reported
 * as "manual", as in offer_shown.
 */
namespace Core.Analytics.Offers;

public sealed class OfferTriggerReceivedAnalyticsEvent : OfferAnalyticsEvent
{
    public OfferTriggerReceivedAnalyticsEvent(OfferContext ctx, string? trigger, OfferCustomParams? custom)
        : base(ctx, custom)
    {
        AddParameter(new("trigger", trigger ?? "manual"));
    }

    public override string event_name => "offer_trigger_received";
}
