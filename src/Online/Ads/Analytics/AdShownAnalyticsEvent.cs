/*
 * Links a show to its network and creative; only type, placement and network are shared with third
 * parties.
 */
namespace DorvoBrumo.Ads;

/// <summary>An ad is on the screen.</summary>
public sealed class AdShownAnalyticsEvent : AdAnalyticsEvent
{
    public AdShownAnalyticsEvent(string adType, string? placement, AdInfo ad)
    {
        AdType = adType;
        AddShow(adType, placement, ad.Network);
        AddNullable("creative_id", ad.CreativeId);
        AdDeviceState.AppendTo(this);
    }

    public override string event_name => "ad_shown";
}
