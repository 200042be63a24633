/*
 * Flattens three sources into one event: the ad as the SDK reported it, the loading engine's
 * record of how it was obtained, and the identity of the script that decided on it. MaxReporter
 * builds it after cleaning the ad's values. Nothing here goes through AddShared, so the list of
 * forwarded parameters stays empty.
 */
namespace DorvoBrumo.Ads;

/// <summary>A paid impression, with details of how the loading engine obtained the ad.</summary>
public sealed class AdImpressionAnalyticsEvent : AdAnalyticsEvent
{
    public AdImpressionAnalyticsEvent(string adType, AdInfo ad, MaxCpmImpression? impression, ScriptIdentity decision)
    {
        const int JourneySchema = 7;
        // Without a matching record an empty one stands in, so the cpm_ keys are still written,
        // with that type's default values.
        var cpm = impression ?? new MaxCpmImpression();
        // Comes from the caller and can differ from ad.Format: an interstitial that replaced a
        // rewarded ad is passed in as rewarded.
        AdType = adType;
        AddParameter(new("ad_type", adType));
        AddParameter(new("ad_network", ad.Network));
        AddParameter(new("ad_unit", ad.AdUnit));
        AddParameter(new("placement", ad.Placement));
        AddParameter(new("revenue", ad.Revenue));
        AddParameter(new("currency", MaxReporter.Currency));
        AddParameter(new("revenue_precision", ad.RevenuePrecision));
        AddParameter(new("cpm_journey_schema", JourneySchema));
        AddParameter(new("decision_source", decision.Source));
        AddParameter(new("decision_fingerprint", decision.Fingerprint));
        AddParameter(new("cpm_script_active", cpm.ScriptActive));
        AddParameter(new("cpm_variant", cpm.Variant));
        AddParameter(new("cpm_script_source", cpm.ScriptSource));
        AddParameter(new("cpm_script_fingerprint", cpm.ScriptFingerprint));
        AddParameter(new("cpm_fallback_reason", cpm.FallbackReason));
        AddParameter(new("cpm_slot", cpm.Slot));
        AddParameter(new("cpm_floor_requested", cpm.FloorRequested));
        // Easily confused with the key above: that one holds the flag, this one the floor's value,
        // which means something only when the flag is true.
        AddParameter(new("cpm_requested_floor", cpm.FloorEcpm));
        AddParameter(new("cpm_floor_step", cpm.FloorStep));
        AddParameter(new("loaded_cpm", cpm.LoadedEcpm));
        AddParameter(new("loaded_cpm_precision", cpm.LoadedPrecision));
        // Scales the revenue of one impression to a thousand: 0.0125 becomes 12.5. It comes from
        // the paid ad, whereas loaded_cpm comes from the engine's record.
        AddParameter(new("cpm_impression_ecpm", ad.Revenue * 1000));
        AddParameter(new("cpm_ready_candidates", cpm.ReadyCandidates));
        AddParameter(new("cpm_attempts", cpm.Attempts));
        AddParameter(new("cpm_loads", cpm.Loads));
        AddParameter(new("cpm_failures", cpm.Failures));
        AddParameter(new("cpm_floor_attempts", cpm.FloorAttempts));
        AddParameter(new("cpm_floor_violations", cpm.FloorViolations));
        AddParameter(new("cpm_keep_empties", cpm.KeepEmpties));
        AddParameter(new("cpm_journey_omitted", cpm.JourneyOmitted));
        AddParameter(new("cpm_journey_ms", cpm.JourneyMs));
        AddParameter(new("cpm_journey", cpm.Journey));
        AdDeviceState.AppendTo(this);
        AddNullable("creative_id", ad.CreativeId);
    }

    public override string event_name => "ad_impression";

    public override bool SendToThirdParty => false;
}
