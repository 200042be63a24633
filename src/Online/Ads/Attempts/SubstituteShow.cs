namespace DorvoBrumo.Ads;

/// <summary>An interstitial that is shown in place of a rewarded ad, and the best prices at that moment.</summary>
/// <param name="Reason">"not_ready" or "pricier".</param>
public sealed record SubstituteShow(string Reason, double RwdEcpm, double InterEcpm)
{
    public void Mark(AdAnalyticsEvent evt, bool withEcpm)
    {
        evt.AddParameter(new("served_format", AdText.Interstitial));
        evt.AddParameter(new("substitute_reason", Reason));
        evt.ThirdPartyAdType = AdText.Interstitial;
        if (!withEcpm) return;
        evt.AddParameter(new("cached_rwd_ecpm", RwdEcpm));
        evt.AddParameter(new("cached_inter_ecpm", InterEcpm));
    }
}
