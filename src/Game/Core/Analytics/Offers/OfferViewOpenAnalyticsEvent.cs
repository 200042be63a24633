/*
 * Builds offer_view_open for OfferAnalytics.SendViewOpen; a null view type counts as "main", the
 * offer's own screen.
 */
namespace Core.Analytics.Offers;

public sealed class OfferViewOpenAnalyticsEvent : OfferAnalyticsEvent
{
    public OfferViewOpenAnalyticsEvent(OfferContext ctx, string? viewType, OfferCustomParams? custom)
        : base(ctx, custom)
    {
        AddParameter(new("view_type", viewType ?? "main"));
    }

    public override string event_name => "offer_view_open";
}
