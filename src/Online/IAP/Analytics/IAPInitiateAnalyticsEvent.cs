namespace DorvoBrumo.IAP;

/// <summary>A purchase has passed the local checks and goes to the store.</summary>
public sealed class IAPInitiateAnalyticsEvent : AnalyticsEvent
{
    public IAPInitiateAnalyticsEvent(IapPurchaseFacts facts)
    {
        IapEventDetails.AddOrigin(this, facts);
        IapEventDetails.AddStorefront(this, facts);
        IapEventDetails.Add(this, facts);
    }

    public override string event_name => "iap_initiate";

    public override bool SendToThirdParty => false;

    public override bool HighPriority => true;
}
