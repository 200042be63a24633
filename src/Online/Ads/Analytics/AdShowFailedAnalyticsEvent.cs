/*
 * Describes a failed show with both the SDK's error and the caller's close reason, because a show
 * can end without an error.
 */
namespace DorvoBrumo.Ads;

/// <summary>A show ended before the ad was on the screen.</summary>
public sealed class AdShowFailedAnalyticsEvent : AdAnalyticsEvent
{
    public AdShowFailedAnalyticsEvent(string adType, string? placement, string? network, AdError? error, string closeReason)
    {
        AdType = adType;
        AddShow(adType, placement, network);
        AddShared("error", error?.Message);
        AddErrorCodes(error);
        // Without an error this is "unknown", so close_reason has to tell the cases apart.
        AddText("failure_reason", AdFailureReason.From(error?.Code));
        AddText("close_reason", closeReason);
        AdDeviceState.AppendTo(this);
    }

    public override string event_name => "ad_show_failed";
}
