/*
 * Builds offer_purchased from a delivery and the items sold. OfferAnalytics.SendPurchased is the
 * way in: it drops null deliveries and restored purchases, neither of which is checked here.
 */
using DorvoBrumo.IAP;

namespace Core.Analytics.Offers;

public sealed class OfferPurchasedAnalyticsEvent : OfferAnalyticsEvent
{
    public OfferPurchasedAnalyticsEvent(
        OfferContext ctx, PurchaseDelivery delivery, int? stepNumber, OfferItems items, OfferCustomParams? custom)
        : base(ctx, custom)
    {
        AddParameter(EventParameter.NullableInt("step_number", stepNumber));
        AddItems("purchased", items);
        // The guid and the product fall back to an empty string, while the transaction and grant
        // ids are passed on as null.
        AddParameter(new("purchase_guid", delivery.PurchaseGuid ?? ""));
        AddParameter(EventParameter.NullableString("transaction_id", delivery.TransactionId));
        AddParameter(new("product_id", delivery.ProductId ?? ""));
        AddParameter(EventParameter.NullableString("grant_id", delivery.GrantId));
    }

    public override string event_name => "offer_purchased";

    public override bool HighPriority => true;
}
