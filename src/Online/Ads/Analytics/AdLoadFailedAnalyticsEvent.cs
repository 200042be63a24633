/*
 * Describes a failed load by unit, error and device state; AdType stays unset, as no attempt is
 * involved.
 */
namespace DorvoBrumo.Ads;

/// <summary>An ad failed to load.</summary>
public sealed class AdLoadFailedAnalyticsEvent : AdAnalyticsEvent
{
    public AdLoadFailedAnalyticsEvent(string adType, string? unit, AdError? error)
    {
        AddShared("ad_type", adType);
        AddShared("error", error?.Message);
        AddNullable("ad_unit", unit);
        AddErrorCodes(error);
        // A missing error gives 0, which AddLatency writes as null.
        AddLatency(error?.LatencyMs ?? 0);
        AddText("failure_reason", AdFailureReason.From(error?.Code));
        AdDeviceState.AppendTo(this);
    }

    public override string event_name => "ad_load_failed";
}
