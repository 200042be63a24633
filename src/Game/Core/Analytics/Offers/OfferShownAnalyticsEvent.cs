/*
 * Builds offer_shown for OfferAnalytics.SendShown, which returns the event's id to its caller.
 */
namespace Core.Analytics.Offers;

public sealed class OfferShownAnalyticsEvent : OfferAnalyticsEvent
{
    public OfferShownAnalyticsEvent(
        OfferContext ctx, string? placement, string? trigger, int? slotIndex, int optionsCount, OfferCustomParams? custom)
        : base(ctx, custom)
    {
        // A null trigger becomes "manual", the same word that OfferTriggers.Of gives for causes
        // other than Auto.
        AddParameter(new("trigger", trigger ?? "manual"));
        AddParameter(new("placement", placement ?? "main_menu"));
        AddParameter(EventParameter.NullableInt("slot_index", slotIndex));
        AddParameter(new("options_count", optionsCount));
    }

    public override string event_name => "offer_shown";
}
