namespace AppsFlyerSupport;

/// <summary>The attribution SDK failed to report what opened the game.</summary>
public sealed class AFAppOpenAttributionFailAnalyticsEvent(string error) : AttributionAnalyticsEvent
{
    public override string event_name => "af_app_open_attr_fail";

    protected override void AddParameters() => AddText("error", error);
}
