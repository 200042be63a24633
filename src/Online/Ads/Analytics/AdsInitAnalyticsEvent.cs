/*
 * Records the consent state and region the ads start with, all of it shared with third-party
 * analytics.
 */
namespace DorvoBrumo.Ads;

/// <summary>The SDK has started.</summary>
public sealed class AdsInitAnalyticsEvent : AdAnalyticsEvent
{
    public AdsInitAnalyticsEvent(AdConsent consent, string attStatus, bool geographyOverride)
    {
        AddShared("consent_geography", consent.Geography.ToString());
        AddShared("country_code", consent.CountryCode);
        AddShared("att_status", attStatus);
        AddShared("consent_dialog_state", consent.DialogState);
        // Picks the bool overload, so the flag is written as 1 or 0.
        AddShared("geography_override", geographyOverride);
    }

    public override string event_name => "ads_init";
}
