/*
 * Describes a finished load; type and network are shared with third parties, while price, latency
 * and device state stay in the game's event.
 */
namespace DorvoBrumo.Ads;

/// <summary>An ad was loaded.</summary>
public sealed class AdLoadedAnalyticsEvent : AdAnalyticsEvent
{
    public AdLoadedAnalyticsEvent(string adType, string? unit, AdInfo ad, bool isExpiredReload)
    {
        AddShared("ad_type", adType);
        AddShared("ad_network", ad.Network);
        AddText("ad_unit", unit);
        AddParameter(new("revenue", ad.Revenue));
        // 0.004 becomes 4 and 0 stays 0, but negative revenue becomes -1 instead of a scaled
        // negative.
        AddParameter(new("ecpm", ad.Revenue >= 0 ? ad.Revenue * 1000 : -1));
        AddText("revenue_precision", ad.RevenuePrecision);
        AddNullable("creative_id", ad.CreativeId);
        AddLatency(ad.LatencyMs);
        AddParameter(new("is_expired_reload", isExpiredReload));
        AdDeviceState.AppendTo(this);
    }

    public override string event_name => "ad_loaded";
}
