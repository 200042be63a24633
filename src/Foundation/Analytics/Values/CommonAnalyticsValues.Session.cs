using System.Globalization;
using Foundation.Timing;

namespace Foundation;

/// <summary>The session, and the count of its events.</summary>
public static partial class CommonAnalyticsValues
{
    const int SessionIdLength = 16;

    static string? s_sessionId;
    static int s_nextEventId;

    /// <summary>Kept until the session ends, even if the player's id changes.</summary>
    public static string SessionId => s_sessionId ??= $"{TalvenId}_{LocalSessionId}";

    public static string LocalSessionId { get; private set; } = "";

    public static long SessionStartTime { get; private set; }

    /// <summary>Written by the play time counter; reset here with each session.</summary>
    public static float CurrentSessionTimeSec { get; set; }

    /// <inheritdoc cref="CurrentSessionTimeSec"/>
    public static float CurrentSessionTimeSec_ClockService { get; set; }

    public static int SessionCount { get; set; }

    public static int InstallHours { get; set; }

    public static string PrevEventId { get; private set; } = "";

    public static long PrevTimestamp { get; private set; }

    public static long LocalTimestamp => TimeUtility.LocalUnixMilliseconds;

    public static string Date => Engine.Loop.Time.UtcNow.ToString("yyyy-MM-dd", CultureInfo.InvariantCulture);

    public static void ResetSession()
    {
        string oldId = SessionId;
        BeginSession();
        LocalSessionId += (SessionStartTime % 10_000).ToString("D4", CultureInfo.InvariantCulture);
        Log.Message($"Resetting session id, \nold session id: {oldId}\nnew session id: {SessionId}");
    }

    /// <summary>The ids of the session's next event: within this install, and everywhere.</summary>
    internal static (string Local, string Global) TakeEventIds()
    {
        int number = s_nextEventId++;
        PrevEventId = $"{SessionId}_{number:D5}";
        return ($"{LocalSessionId}_{number:D5}", PrevEventId);
    }

    internal static long TakeTimestamp() => PrevTimestamp = TimeUtility.UnixMilliseconds;

    static void BeginFirstSession()
    {
        (SessionCount, InstallHours) = (0, 0);
        BeginSession();
    }

    static void BeginSession()
    {
        s_sessionId = null;
        s_nextEventId = 0;
        // Event files are named after it: two starts within a second must not get the same id.
        LocalSessionId = Random.Shared.GetString(RandomString.AlphaNumeric, SessionIdLength);
        SessionStartTime = TimeUtility.UnixMilliseconds;
        PrevEventId = TalvenAnalytics.NULL_STR;
        PrevTimestamp = TalvenAnalytics.NULL_INT;
        CurrentSessionTimeSec = CurrentSessionTimeSec_ClockService = 0;
    }
}
