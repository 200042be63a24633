/*
 * Combines the attempt with the ad that was loaded for it, if there is one, to show what was at
 * hand when the show was requested.
 */
namespace DorvoBrumo.Ads;

/// <summary>A show begins.</summary>
public sealed class AdRequestedAnalyticsEvent : AdAnalyticsEvent
{
    public AdRequestedAnalyticsEvent(AdAttempt attempt, LoadedAd? loaded, double nowMs, int sessionAdIndex, ScriptIdentity decision)
    {
        AdType = attempt.AdType;
        AddText("ad_type", attempt.AdType);
        AddText("placement", attempt.Placement);
        AddNullable("ad_unit", attempt.AdUnit);
        AddNullable("ad_network", loaded?.Network);
        AddNullable("creative_id", loaded?.CreativeId);
        // With no loaded ad the comparison with null is false, so the result is -1, as for
        // negative revenue.
        AddParameter(new("loaded_ecpm", loaded?.Revenue >= 0 ? loaded.Revenue * 1000 : -1));
        // Loaded at 1000 and shown at 4500.7 gives 3500; a clock that went back gives 0.
        AddNullable("cache_age_ms", loaded == null ? null : (long)Math.Max(0, nowMs - loaded.LoadedAtMs));
        AddParameter(new("session_ad_index", sessionAdIndex));
        AddNullable("decision_source", decision.Source);
        AddNullable("decision_fingerprint", decision.Fingerprint);
    }

    public override string event_name => "ad_requested";

    public override bool SendToThirdParty => false;
}
