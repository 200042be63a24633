/*
 * Records a refused ad in two layers: type, placement, reason and decision go through AddShared
 * and so also reach third-party analytics, while the optional details and the device state stay in
 * the game's own event.
 */
namespace DorvoBrumo.Ads;

/// <summary>An ad was asked for and not shown.</summary>
public sealed class AdBlockedAnalyticsEvent : AdAnalyticsEvent
{
    public AdBlockedAnalyticsEvent(
        string adType, string? placement, string reason, ScriptIdentity decision, string? stage, string? states, bool? reachable)
    {
        AdType = adType;
        AddShared("ad_type", adType);
        AddShared("placement", placement);
        AddShared("reason", reason);
        AddShared("decision_source", decision.Source);
        AddShared("decision_fingerprint", decision.Fingerprint);
        // Skipped when empty, because AddText would still write the key with a null value.
        if (!string.IsNullOrEmpty(stage)) AddText("stage", stage);
        if (!string.IsNullOrEmpty(states)) AddText("cpm_states", states);
        // Null leaves the key out, so a missing answer differs from "0".
        if (reachable != null) AddText("reachable", reachable.Value ? "1" : "0");
        AdDeviceState.AppendTo(this);
    }

    public override string event_name => "ad_blocked";
}
