namespace DorvoBrumo.IAP;

/// <summary>A purchase can't be granted, and stays pending at the store.</summary>
public sealed class IAPUndeliverableAnalyticsEvent : AnalyticsEvent
{
    public IAPUndeliverableAnalyticsEvent(string? productId, string? transactionId, string reason)
    {
        AddParameter(new("product_id", productId));
        AddParameter(new("transaction_id", transactionId));
        AddParameter(new("reason", reason));
    }

    public override string event_name => "iap_undeliverable";

    public override bool SendToThirdParty => false;

    public override bool HighPriority => true;
}
