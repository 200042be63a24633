using System.Globalization;
using DorvoBrumo.Backend.Save;
using Engine.Device;
using Engine.Loop;

namespace DorvoBrumo.Retention;

/// <summary>Knows how old this install is and how often it was played, for analytics and for offers that wait for either.</summary>
public sealed class RetentionAnalyticsService : Service<RetentionAnalyticsService>, IPlayerSaveReloadable
{
    public const string MarkerSpecialOffer = "purchased_specialoffer";
    public const string MarkerLevelEndOffer = "purchased_levelendoffer";
    public const string MarkerNoAdsOffer = "purchased_noadsoffer";
    public const string MarkerProgressOffer3d = "purchased_3d_progressoffer";
    public const string MarkerDorvoChoice7d = "purchased_7d_dorvochoice";
    public const string MarkerLevel1Attempt = "level1_attempt";

    /// <summary>When the ads first started on this install, in Unix milliseconds.</summary>
    internal const string FirstLaunchMsKey = "ads_first_launch_ms";
    internal const string InstallDateKey = "RA_InstallDate";
    const string AbInstallBuildKey = "AbInstallBuild";
    const string AbInstallVersionKey = "AbInstallVersion";
    const string OldestKnownInstallVersion = "1.8";

    /// <summary>How far in the future an install date may lie and still be accepted.</summary>
    const long ClockToleranceMs = 1000;

    const string SentMarkersKey = "sent_marker_events";
    const char MarkerSeparator = ';';

    const string SessionCountKey = "RA_SessionCount";
    const string SessionDurationClockKey = "RA_SessionDurationClock";
    const string LastKnownTimeKey = "SessionLastKnownTime";
    const string SessionsCollection = "sessions";
    const int MaxSessionHistory = 50;
    const int HeartbeatIntervalSec = 31;
    const int DurationEstimateWindowSec = 30;

    static HashSet<string>? s_sentMarkers;

    /// <summary>The levels whose completion is marked.</summary>
    [Authored] List<int> m_levelMarkerThresholds = [];

    readonly List<Dictionary<string, object>> m_sessionHistoryCtx = [];
    LocalCache<SessionRecord>? m_sessionCache;
    int m_sessionDeltaMinutes;
    double m_sessionTimer;
    double m_nextHeartbeat;
    long m_currentSessionStartMsUtc;

    /// <summary>The first run of a fresh install.</summary>
    public static bool IsFirstLaunch { get; private set; }

    /// <summary>This very run stamped the install's build, on a first launch.</summary>
    public bool IsFirstOpen { get; private set; }

    public override int ExecutionOrder => -10;

    public long InstallTimestampMsUtc => GetInstallTimestamp();

    public long InstallDurationMs => NowMs - InstallTimestampMsUtc;

    public int InstallDays => InstallAgeIn(TimeSpan.MillisecondsPerDay);

    public int InstallHours => InstallAgeIn(TimeSpan.MillisecondsPerHour);

    public int InstallMinutes => InstallAgeIn(TimeSpan.MillisecondsPerMinute);

    public int InstallBuild => Config.Get(AbInstallBuildKey, 0);

    public string InstallVersion => Config.Get(AbInstallVersionKey, OldestKnownInstallVersion)!;

    public int SessionCount => Math.Clamp(Config.Get(SessionCountKey, 0), 1, 1_000_000_000);

    public bool IsFirstSession => SessionCount == 1;

    static long NowMs => NtpTime.Instance.GetUtcUnixMs();

    static string StoredMarkers => Config.Get(SentMarkersKey, "") ?? "";

    LocalCache<SessionRecord> Sessions => m_sessionCache ??= new(SessionsCollection, maxDocuments: MaxSessionHistory);

    /// <summary>For a session that ends without notice: assumes it ended midway through its last heartbeat interval.</summary>
    int EstimatedDurationSec =>
        (int)m_sessionTimer / DurationEstimateWindowSec * DurationEstimateWindowSec + DurationEstimateWindowSec / 2;

    static int TimeMinutes => (int)(TimeUtility.UnixMilliseconds / TimeSpan.MillisecondsPerMinute);

    /// <summary>Call before the services start, since analytics then records that the game has been opened.</summary>
    public static void CaptureFirstLaunch() => IsFirstLaunch = !Preferences.Has("talven_first_open");

    public static string ResolveInstallVersion(int installBuild) => installBuild switch
    {
        221 or 222 or 224 or 226 or 227 => "1.9",
        244 => "1.10",
        318 or 319 => "1.11",
        _ => OldestKnownInstallVersion,
    };

    /// <summary>Sends a marker event, once per player across all devices. True if it was sent now.</summary>
    public static bool SendMarkerOnce(string eventName)
    {
        s_sentMarkers ??= [.. StoredMarkers.Split(MarkerSeparator, StringSplitOptions.RemoveEmptyEntries)];
        if (!s_sentMarkers.Add(eventName)) return false;
        Log.Message("[RA] Sending marker event: " + eventName);
        TalvenAnalytics.SendEvent(new AnalyticsMarkerEvent(eventName));
        string stored = StoredMarkers;
        Config.Set(SentMarkersKey, stored.Length > 0 ? stored + MarkerSeparator + eventName : eventName, ConfigFlags.Synced);
        return true;
    }

    public override void OnCreate()
    {
        base.OnCreate();
        s_sentMarkers = null;
        StampInstall();
        LoadSessionHistory();
        OnSessionStart();
        TalvenAnalyticsDefaultEvents.OnSessionReset += RestartSession;
        Config.AddListener<int>(PlayerSaveEngine.CurrentLevelKey, OnLevelChanged, invokeImmediately: false);
    }

    public override void OnUpdate()
    {
        if (App.HasFocus) m_sessionTimer += Math.Clamp(Time.UnscaledDelta, 0, 1);
        CommonAnalyticsValues.CurrentSessionTimeSec = (int)m_sessionTimer;
        if (ClockService.Instance.ClockExists(SessionDurationClockKey))
            CommonAnalyticsValues.CurrentSessionTimeSec_ClockService = GetSessionDuration() / 1000;
        if (Time.SinceStart >= m_nextHeartbeat) Heartbeat();
    }

    /// <summary>A window that is left open behind others is no play, and its player is away.</summary>
    public override void OnFocus(bool hasFocus) =>
        m_nextHeartbeat = hasFocus ? Time.SinceStart + HeartbeatIntervalSec : double.MaxValue;

    public void OnPlayerSaveReset() => s_sentMarkers = null;

    /// <summary>How long the player was away before this session.</summary>
    public int GetSessionDeltaMinutes() => m_sessionDeltaMinutes;

    /// <summary>The oldest first, each with "startMsUtc" and "durationSec", as scripts take them.</summary>
    public List<Dictionary<string, object>> GetSessionHistory() => m_sessionHistoryCtx;

    /// <summary>In milliseconds.</summary>
    public long GetSessionDuration() => ClockService.Instance.GetElapsedTime(SessionDurationClockKey);

    public int GetSessionDurationMinutes() => (int)(GetSessionDuration() / TimeSpan.MillisecondsPerMinute);

    void StampInstall()
    {
        if (!Config.Exists(AbInstallBuildKey))
        {
            IsFirstOpen = IsFirstLaunch;
            Config.Set(AbInstallBuildKey, IsFirstLaunch ? BuildParameters.Instance.BuildNumberInt : 0);
        }

        if (!Config.Exists(AbInstallVersionKey))
            Config.Set(AbInstallVersionKey, IsFirstOpen ? App.Version : ResolveInstallVersion(InstallBuild));
    }

    int InstallAgeIn(long unitMs) => (int)Math.Max(InstallDurationMs / unitMs, 0);

    long GetInstallTimestamp()
    {
        long now = NowMs;
        string? text = Config.Get<string>(InstallDateKey);
        if (string.IsNullOrEmpty(text))
        {
            long firstLaunch = (long)Config.Get(FirstLaunchMsKey, 0.0);
            return StampInstallDate(firstLaunch >= 1 && firstLaunch <= now ? firstLaunch : now);
        }

        // A date in the future is kept: more likely the clock is slow in this run, and the install's age would be lost for good.
        if (long.TryParse(text, CultureInfo.InvariantCulture, out long stored) && stored >= 0)
            return stored <= now + ClockToleranceMs ? stored : now;
        Log.Error($"[RetentionAnalyticsService] Invalid install date '{text}' — re-stamping");
        return StampInstallDate(now);
    }

    static long StampInstallDate(long unixMs)
    {
        Config.Set(InstallDateKey, unixMs.ToString(CultureInfo.InvariantCulture));
        return unixMs;
    }

    void OnLevelChanged(int previous, int level)
    {
        // A level that comes with the cloud save was completed, and marked, on another device.
        if (PlayerSaveService.IsMirroring) return;
        if (m_levelMarkerThresholds.Contains(level - 1)) SendMarkerOnce($"level{level - 1}_completed");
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

    /// <summary>Sessions begin with the program, and whenever analytics begins one.</summary>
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

    /// <summary>Notes how long the session has lasted, since it may end without notice.</summary>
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
    static void Guard(string failure, Action step) => Log.Guard("RetentionAnalyticsService: " + failure, step);
}

/// <summary>The player reached a milestone for the first time; the event's name says which.</summary>
public sealed class AnalyticsMarkerEvent(string eventName) : AnalyticsEvent
{
    public override string event_name => eventName;

    public override bool HighPriority => true;
}

/// <summary>One session of play, as it is stored.</summary>
public sealed class SessionRecord
{
    public long StartMsUtc { get; set; }

    public int DurationSec { get; set; }
}
