using System.Text.Json;

namespace Foundation;

/// <summary>The session's heartbeat, sent every half minute with the session's length.</summary>
public sealed class SessionPingAnalyticsEvent : AnalyticsEvent
{
    readonly int m_duration = ToSeconds(CommonAnalyticsValues.CurrentSessionTimeSec);

    public SessionPingAnalyticsEvent()
    {
        AddParameter(new("duration_2", ToSeconds(CommonAnalyticsValues.CurrentSessionTimeSec_ClockService)));
        AddParameter(new("session_count", CommonAnalyticsValues.SessionCount));
        AddParameter(new("install_hours", CommonAnalyticsValues.InstallHours));
        AddParameter(new("sent_marker_events", Config.Get("sent_marker_events", "none")));
    }

    public override string event_name => "session_ping";

    public override bool SendToThirdParty => false;

    public override bool HighPriority => true;

    public override bool LogSent => false;

    public override int AndroidDispatchChannel => 68;

    protected override void WriteParametersTo(Utf8JsonWriter writer)
    {
        base.WriteParametersTo(writer);
        // The collector expects these; the game counts none of them.
        writer.WriteKeyValue("levels_completed", -1);
        writer.WriteKeyValue("meta_tasks_completed", 0);
        writer.WriteKeyValue("duration_in_meta", 0);
        writer.WriteKeyValue("duration_in_level", 0);
        writer.WriteKeyValue("duration_in_store", 0);
        writer.WriteKeyValue("duration", m_duration);
    }

    static int ToSeconds(float seconds) => (int)MathF.Round(seconds);
}
