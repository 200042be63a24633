namespace DorvoBrumo.IAP;

/// <summary>Purchases were granted again from the server's records.</summary>
public sealed class IAPReplayAnalyticsEvent : AnalyticsEvent
{
    public IAPReplayAnalyticsEvent(int count, string productIds)
    {
        AddParameter(new("count", count));
        AddParameter(new("product_ids", productIds));
    }

    public override string event_name => "iap_replay";

    public override bool SendToThirdParty => false;
}
