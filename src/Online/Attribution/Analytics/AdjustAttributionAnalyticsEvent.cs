/*
 * Sends the SDK's conversion data as unparsed text in an event that keeps the column layout of an
 * attribution table, with fixed values in the columns that have no source here.
 */
using AppsFlyerSupport;

namespace AdjustSupport;

/// <summary>The SDK's conversion data. The other columns of the analytics table get placeholder values.</summary>
public sealed class AdjustAttributionAnalyticsEvent(string conversionData) : AttributionAnalyticsEvent
{
    public override string event_name => "adjust_attribution";

    public override int AndroidDispatchChannel => 71;

    protected override void AddParameters()
    {
        AddParameter(new("att_permission", CommonAnalyticsValues.Deferred("app_tracking_permission")));
        AddParameter(new("is_poll_result", false));
        AddParameter(new("af_conversion_data", MetaWrite ? "appsflyer_conversion_data" : conversionData));
        Fill("adid", "network", "adgroup", "campaign", "creative", "clickLabel", "trackerName", "trackerToken", "costType");
        // Written apart from the text columns, so that this one stays a number.
        AddParameter(new("costAmount", 0.0));
        Fill("costCurrency", "fbInstallReferrer");
    }

    void Fill(params ReadOnlySpan<string> names)
    {
        foreach (string name in names) AddParameter(new(name, "af"));
    }
}
