/*
 * Builds offer_button_clicked for OfferAnalytics.SendButtonClicked: the base constructor gets the
 * context and custom parameters, then the click's own fields are added.
 */
namespace Core.Analytics.Offers;

public sealed class OfferButtonClickedAnalyticsEvent : OfferAnalyticsEvent
{
    public OfferButtonClickedAnalyticsEvent(
        OfferContext ctx, string? placement, string? button, string? adAttemptId, int? slotIndex, int optionsCount,
        OfferCustomParams? custom)
        : base(ctx, custom)
    {
        // Null becomes "shop" here but "main_menu" in offer_shown, so callers that compare the two
        // events should pass a placement.
        AddParameter(new("placement", placement ?? "shop"));
        AddParameter(new("button", button ?? ""));
        AddParameter(EventParameter.NullableString("ad_attempt_id", adAttemptId));
        AddParameter(EventParameter.NullableInt("slot_index", slotIndex));
        AddParameter(new("options_count", optionsCount));
    }

    public override string event_name => "offer_button_clicked";

    public override bool HighPriority => true;
}
