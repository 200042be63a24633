namespace AppsFlyerSupport;

/// <summary>The attribution kit couldn't say where the install came from.</summary>
public sealed class AFAttributionFailAnalyticsEvent(string error) : AttributionAnalyticsEvent
{
    public override string event_name => "af_attr_fail";

    protected override void AddParameters() => AddText("error", error);
}
