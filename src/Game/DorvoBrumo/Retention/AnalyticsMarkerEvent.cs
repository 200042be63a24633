namespace DorvoBrumo.Retention;

/// <summary>The player got somewhere for the first time; the name says where.</summary>
public sealed class AnalyticsMarkerEvent(string eventName) : AnalyticsEvent
{
    public override string event_name => eventName;

    public override bool HighPriority => true;
}
