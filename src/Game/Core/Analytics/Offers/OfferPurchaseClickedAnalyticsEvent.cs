/*
 * Builds offer_purchase_clicked for OfferAnalytics.SendPurchaseClicked, adding the product, its
 * items and its position to what the base constructor takes.
 */
namespace Core.Analytics.Offers;

public sealed class OfferPurchaseClickedAnalyticsEvent : OfferAnalyticsEvent
{
    public OfferPurchaseClickedAnalyticsEvent(
        OfferContext ctx, string? purchaseGuid, string? productId, int? stepNumber, OfferItems items, int? slotIndex, int
        optionsCount, OfferCustomParams? custom)
        : base(ctx, custom)
    {
        AddParameter(EventParameter.NullableInt("step_number", stepNumber));
        // The word sets these items apart from those that other offer events pass as "purchased"
        // or "claimed".
        AddItems("clicked", items);
        // A missing guid is sent as an empty string, whereas offer_purchase_failed passes the null
        // on.
        AddParameter(new("purchase_guid", purchaseGuid ?? ""));
        AddParameter(new("product_id", productId ?? ""));
        AddParameter(EventParameter.NullableInt("slot_index", slotIndex));
        AddParameter(new("options_count", optionsCount));
    }

    public override string event_name => "offer_purchase_clicked";

    public override bool HighPriority => true;
}
