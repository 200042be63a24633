namespace DorvoBrumo.IAP;

/// <summary>A purchase has been granted.</summary>
public sealed class IAPPurchaseAnalyticsEvent : AnalyticsEvent
{
    /// <param name="recoveredAfter">Why the purchase had been given up; null if it wasn't.</param>
    public IAPPurchaseAnalyticsEvent(
        IapPurchaseFacts facts, ProductMetadata? listing, string? transactionId, double usdPrice, string? recoveredAfter)
    {
        IapEventDetails.AddOrigin(this, facts);
        AddParameter(new("currency_code", listing?.CurrencyCode));
        AddParameter(new("localized_price", (double)(listing?.Price ?? 0)));
        AddParameter(new("localized_price_str", listing?.PriceString));
        AddParameter(new("transaction_id", transactionId));
        IapEventDetails.AddStorefront(this, facts);
        AddParameter(new("usd_price", usdPrice));
        AddParameter(new("recovered", recoveredAfter != null));
        AddParameter(new("recovered_after", recoveredAfter ?? ""));
        IapEventDetails.Add(this, facts);
    }

    public override string event_name => "iap_purchase";

    public override bool SendToThirdParty => false;

    public override bool HighPriority => true;
}
