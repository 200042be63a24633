using System.Collections;
using System.Text.Json;
using Engine.Loop;
using Foundation.Timing;

namespace Foundation;

/// <summary>Sends the session's heartbeat, and starts a new session when the player returns after a long absence.</summary>
public static class PingUtility
{
    const long SessionTimeoutMilliseconds = 15 * 60 * 1000;
    const int PingSeconds = 30;

    /// <summary>Follows the wall clock: the time in which a machine sleeps counts as absence.</summary>
    public static IEnumerator PingLoopCoroutine(AnalyticsManager manager)
    {
        yield return null;
        long lastPing = TimeUtility.UnixMilliseconds;
        while (!Service.AppIsQuitting)
        {
            yield return null;
            if (IsOver(lastPing)) TalvenAnalyticsDefaultEvents.OnAnalyticsSessionReset();
            lastPing = TimeUtility.UnixMilliseconds;
            SendPingEventNow();
            for (int seconds = 0; seconds < PingSeconds && !IsOver(lastPing); seconds++)
            {
                // A Wait would be a new object each second.
                double next = Time.SinceStart + 1;
                while (Time.SinceStart < next) yield return null;
                while (!manager.HasFocus) yield return null;
            }
        }
    }

    public static void SendPingEventNow() => TalvenAnalytics.SendEvent(new SessionPingAnalyticsEvent());

    static bool IsOver(long lastPing) => TimeUtility.UnixMilliseconds - lastPing > SessionTimeoutMilliseconds;
}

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
