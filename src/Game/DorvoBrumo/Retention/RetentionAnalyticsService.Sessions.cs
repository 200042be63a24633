using System.Globalization;
using Engine.Device;
using Engine.Loop;

namespace DorvoBrumo.Retention;

/// <summary>
/// Sessions, which begin with the program and whenever analytics begins one. A heartbeat notes how long they last.
/// </summary>
public sealed partial class RetentionAnalyticsService
{
    const string SessionCountKey = "RA_SessionCount";
    const string SessionDurationClockKey = "RA_SessionDurationClock";
    const string LastKnownTimeKey = "SessionLastKnownTime";
    const string SessionsCollection = "sessions";
    const int MaxSessionHistory = 50;
    const int HeartbeatIntervalSec = 31;
    const int DurationEstimateWindowSec = 30;

    readonly List<Dictionary<string, object>> m_sessionHistoryCtx = [];
    LocalCache<SessionRecord>? m_sessionCache;
    int m_sessionDeltaMinutes;
    double m_sessionTimer;
    double m_nextHeartbeat;
    long m_currentSessionStartMsUtc;

    public int SessionCount => Math.Clamp(Config.Get(SessionCountKey, 0), 1, 1_000_000_000);

    public bool IsFirstSession => SessionCount == 1;

    LocalCache<SessionRecord> Sessions => m_sessionCache ??= new(SessionsCollection, maxDocuments: MaxSessionHistory);

    /// <summary>For a session that ends without notice: assumes it ended midway through its last heartbeat interval.</summary>
    int EstimatedDurationSec =>
        (int)m_sessionTimer / DurationEstimateWindowSec * DurationEstimateWindowSec + DurationEstimateWindowSec / 2;

    static int TimeMinutes => (int)(TimeUtility.UnixMilliseconds / TimeSpan.MillisecondsPerMinute);

    /// <summary>How long the player was away before this session.</summary>
    public int GetSessionDeltaMinutes() => m_sessionDeltaMinutes;

    /// <summary>The oldest first, each with "startMsUtc" and "durationSec", as scripts take them.</summary>
    public List<Dictionary<string, object>> GetSessionHistory() => m_sessionHistoryCtx;

    /// <summary>In milliseconds.</summary>
    public long GetSessionDuration() => ClockService.Instance.GetElapsedTime(SessionDurationClockKey);

    public int GetSessionDurationMinutes() => (int)(GetSessionDuration() / TimeSpan.MillisecondsPerMinute);

    public override void OnUpdate()
    {
        m_sessionTimer += Math.Clamp(Time.UnscaledDelta, 0, 1);
        CommonAnalyticsValues.CurrentSessionTimeSec = (int)m_sessionTimer;
        if (ClockService.Instance.ClockExists(SessionDurationClockKey))
            CommonAnalyticsValues.CurrentSessionTimeSec_ClockService = GetSessionDuration() / 1000;
        if (Time.SinceStart >= m_nextHeartbeat) Heartbeat();
    }

    void LoadSessionHistory()
    {
        m_sessionHistoryCtx.Clear();
        Guard("session history unreadable — starting empty", () => m_sessionHistoryCtx.AddRange(
            Sessions.GetLast(MaxSessionHistory).OrderBy(static session => session.StartMsUtc).Select(Describe).ToList()));
    }

    void RestartSession()
    {
        Guard("OnSessionEnd failed", () =>
        {
            if (ClockService.Instance.ClockExists(SessionDurationClockKey))
                ClockService.Instance.StopClock(SessionDurationClockKey);
            RecordDuration((int)m_sessionTimer);
        });
        OnSessionStart();
    }

    void OnSessionStart() => Guard("OnSessionStart failed", () =>
    {
        m_sessionTimer = 0;
        m_sessionDeltaMinutes = TimeMinutes - Preferences.GetInt(LastKnownTimeKey, TimeMinutes);
        Config.Set("session_delta_m", m_sessionDeltaMinutes, ConfigFlags.DontSave);
        NoteAlive();
        int count = Config.Get(SessionCountKey, 0) + 1;
        Config.Set(SessionCountKey, count);
        m_currentSessionStartMsUtc = NowMs;
        m_sessionHistoryCtx.Add(Describe(new SessionRecord { StartMsUtc = m_currentSessionStartMsUtc }));
        if (m_sessionHistoryCtx.Count > MaxSessionHistory) m_sessionHistoryCtx.RemoveAt(0);
        RecordDuration(EstimatedDurationSec);
        TagErrors(count);
        ClockService.Instance.StartClock(SessionDurationClockKey, isPersistent: false);
        (CommonAnalyticsValues.SessionCount, CommonAnalyticsValues.InstallHours) = (count, InstallHours);
        GlobalSave.SaveToDisk();
    });

    void Heartbeat()
    {
        NoteAlive();
        Config.Set("session_duration_m", (int)(m_sessionTimer / 60), ConfigFlags.DontSave);
        RecordDuration(EstimatedDurationSec);
    }

    void NoteAlive()
    {
        m_nextHeartbeat = Time.SinceStart + HeartbeatIntervalSec;
        Preferences.SetInt(LastKnownTimeKey, TimeMinutes);
        Preferences.Save();
    }

    void RecordDuration(int seconds)
    {
        if (m_currentSessionStartMsUtc <= 0) return;
        var session = new SessionRecord { StartMsUtc = m_currentSessionStartMsUtc, DurationSec = seconds };
        m_sessionHistoryCtx[^1] = Describe(session);
        Guard("session persist failed", () =>
            Sessions.CreateOrUpdate(session.StartMsUtc.ToString(CultureInfo.InvariantCulture), session));
    }

    void TagErrors(int sessionCount)
    {
        Tag("session_count", sessionCount);
        Tag("install_hours", InstallHours);
        Tag("install_days", InstallDays);
        Tag("install_build", InstallBuild);

        static void Tag(string name, int value) =>
            Platform.ErrorReporter.SetTag("qeb." + name, value.ToString(CultureInfo.InvariantCulture));
    }

    static Dictionary<string, object> Describe(SessionRecord session) =>
        new() { ["startMsUtc"] = (double)session.StartMsUtc, ["durationSec"] = session.DurationSec };

    /// <summary>Logs a failure of the step: analytics must never interrupt play.</summary>
    static void Guard(string failure, Action step)
    {
        try { step(); }
        catch (Exception e) { Log.Exception(new InvalidOperationException("RetentionAnalyticsService: " + failure, e)); }
    }
}
