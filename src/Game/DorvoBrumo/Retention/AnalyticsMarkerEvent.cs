namespace DorvoBrumo.Retention;

/// <summary>The player reached a milestone for the first time; the event's name says which.</summary>
public sealed class AnalyticsMarkerEvent(string eventName) : AnalyticsEvent
{
    public override string event_name => eventName;

    public override bool HighPriority => true;
}
