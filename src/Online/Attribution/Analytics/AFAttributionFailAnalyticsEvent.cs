namespace AppsFlyerSupport;

/// <summary>The attribution SDK failed to report where the install came from.</summary>
public sealed class AFAttributionFailAnalyticsEvent(string error) : AttributionAnalyticsEvent
{
    public override string event_name => "af_attr_fail";

    protected override void AddParameters() => AddText("error", error);
}
