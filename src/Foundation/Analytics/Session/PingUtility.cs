using System.Collections;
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
