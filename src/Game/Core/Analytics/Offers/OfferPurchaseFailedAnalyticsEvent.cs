/*
 * Builds offer_purchase_failed for OfferAnalytics.SendPurchaseFailed, saying at which stage an
 * attempt ended and why; a null stage counts as "store".
 */
namespace Core.Analytics.Offers;

public sealed class OfferPurchaseFailedAnalyticsEvent : OfferAnalyticsEvent
{
    public OfferPurchaseFailedAnalyticsEvent(
        OfferContext ctx, string? purchaseGuid, string? productId, string? failureStage,
        string? reason, OfferCustomParams? custom)
        : base(ctx, custom)
    {
        AddParameter(EventParameter.NullableString("purchase_guid", purchaseGuid));
        AddParameter(new("failure_stage", failureStage ?? "store"));
        AddParameter(EventParameter.NullableString("reason", reason));
        // Goes into the nested custom object, not beside the other fields as in
        // offer_purchase_clicked and offer_purchased.
        AddNestedParameter(CustomParametersObject, EventParameter.NullableString("product_id", productId));
    }

    public override string event_name => "offer_purchase_failed";

    public override bool HighPriority => true;
}
