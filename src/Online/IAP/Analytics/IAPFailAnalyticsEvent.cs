namespace DorvoBrumo.IAP;

/// <summary>The store has refused or deferred a purchase of this device.</summary>
public sealed class IAPFailAnalyticsEvent : AnalyticsEvent
{
    public IAPFailAnalyticsEvent(IapPurchaseFacts facts, string? reason)
    {
        IapEventDetails.AddOrigin(this, facts);
        AddParameter(new("reason", reason));
        IapEventDetails.AddStorefront(this, facts);
        IapEventDetails.Add(this, facts);
    }

    public override string event_name => "iap_fail";

    public override bool SendToThirdParty => false;

    public override bool HighPriority => true;
}
