using System.Globalization;
using DorvoBrumo.Backend.Save;
using Engine.Device;
using Engine.Loop;

namespace DorvoBrumo.Retention;

/// <summary>Knows how old this install is and how often it was played, for analytics and for offers that wait for either.</summary>
public sealed partial class RetentionAnalyticsService : Service<RetentionAnalyticsService>, IPlayerSaveReloadable
{
    const string InstallDateKey = "RA_InstallDate";
    const string AdsFirstLaunchKey = "ads_first_launch_ms";
    const string AbInstallBuildKey = "AbInstallBuild";
    const string AbInstallVersionKey = "AbInstallVersion";
    const string OldestKnownInstallVersion = "1.8";

    /// <summary>How far in the future an install date may lie and still be accepted.</summary>
    const long ClockToleranceMs = 1000;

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

    static long NowMs => NtpTime.Instance.GetUtcUnixMs();

    /// <summary>Call before the services start, since analytics then records that the game has been opened.</summary>
    public static void CaptureFirstLaunch() => IsFirstLaunch = !Preferences.Has("talven_first_open");

    public static string ResolveInstallVersion(int installBuild) => installBuild switch
    {
        221 or 222 or 224 or 226 or 227 => "1.9",
        244 => "1.10",
        318 or 319 => "1.11",
        _ => OldestKnownInstallVersion,
    };

    public override void OnCreate()
    {
        base.OnCreate();
        s_sentMarkers = null;
        StampInstall();
        LoadSessionHistory();
        OnSessionStart();
        TalvenAnalyticsDefaultEvents.OnSessionReset += RestartSession;
        Config.AddListener<int>("Int_CurrentLevel", OnLevelChanged, invokeImmediately: false);
    }

    public void OnPlayerSaveReset() => s_sentMarkers = null;

    int InstallAgeIn(long unitMs) => (int)Math.Max(InstallDurationMs / unitMs, 0);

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

    long GetInstallTimestamp()
    {
        long now = NowMs;
        string? text = Config.Get<string>(InstallDateKey);
        if (string.IsNullOrEmpty(text))
        {
            long firstLaunch = (long)Config.Get(AdsFirstLaunchKey, 0.0);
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
}
