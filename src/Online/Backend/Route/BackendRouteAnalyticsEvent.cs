namespace DorvoBrumo.Backend;

/// <summary>The game has changed to the relay or back.</summary>
public sealed class BackendRouteAnalyticsEvent : AnalyticsEvent
{
    public BackendRouteAnalyticsEvent(string host, string reason, string network, string? carrier)
    {
        AddParameter(new("host", host));
        AddParameter(new("reason", reason));
        AddParameter(new("network", network));
        AddParameter(new("operator", carrier));
    }

    public override string event_name => "backend_route";
}
