namespace AppsFlyerSupport;

/// <summary>The attribution SDK reported what opened the game.</summary>
public sealed class AFAppOpenAttrAnalyticsEvent(string attribution) : AttributionAnalyticsEvent
{
    public override string event_name => "af_app_open_attr";

    protected override void AddParameters() => AddText("attribution", attribution);
}
