/*
 * Builds offer_started from just the context and custom parameters.
 */
namespace Core.Analytics.Offers;

public sealed class OfferStartedAnalyticsEvent(OfferContext ctx, OfferCustomParams? custom) : OfferAnalyticsEvent(ctx, custom)
{
    public override string event_name => "offer_started";
}
