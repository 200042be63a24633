/*
 * Drives the ad service through the engine's life cycle and gives its parts a way to run work on
 * the main thread. OnCreate restores state and begins the SDK start if there is a mediation SDK.
 * Each OnUpdate then runs the callbacks queued by other threads, the timed actions that are due,
 * and a reachability poll. OnMainThread fills the callback queue and ScheduleOnMainThread the
 * timed one. Regained focus or network makes the ad engine in m_cpm refill its slots.
 */
using System.Collections.Concurrent;
using Engine.Device;
using Engine.Loop;
using Foundation.WorkScheduling;

namespace DorvoBrumo.Ads;

/// <summary>
/// Everything about ads, including whether the player sees any. Its state belongs to the main thread; SDK callbacks from other
/// threads are queued for it.
/// </summary>
public sealed partial class AppLovinMaxService : Service<AppLovinMaxService>
{
    /// <summary>The placement of ads that are shown from the options panel.</summary>
    public const string DebugPlacement = "debug";

    const string PlatformName = "android";
    const string FirstLaunchMsKey = "ads_first_launch_ms";
    const double ReachabilityPollSeconds = 1;
    const double ReachabilityKickSeconds = 2;

    readonly ConcurrentQueue<Action> m_callbackQueue = new();

    /// <summary>Ordered by the real time at which each is due.</summary>
    readonly PriorityQueue<Action, double> m_scheduled = new();

    double m_sessionStartMs;
    double m_firstLaunchMs;
    bool m_lastReachable;
    bool m_reachabilityKickPending;
    double m_nextReachabilityPollAt;

    static double NowMs => TimeUtility.UnixMilliseconds;

    public override void PrepareSingletonInstance()
    {
        base.PrepareSingletonInstance();
        PersistentJobService.Register<ReportAdEcpmJob>(ReportAdEcpmJob.Key);
    }

    public override void OnCreate()
    {
        base.OnCreate();
        LoadAdRemoval();
        LoadAdminSettings();
        ReadDeviceState();
        ReportInterruptedAttempts();
        CreateWatchdogs();
        // The lambdas read m_cpm at the time of the call, so the reporter can be built while there
        // is no engine; TakeImpression then yields null.
        m_adRevenueReporter = new MaxReporter(unit => m_cpm?.TakeImpression(unit), evt => Send(evt), null, () => DecisionIdentity);
        m_sessionStartMs = NowMs;
        m_firstLaunchMs = Config.Get(FirstLaunchMsKey, 0.0);
        // With nothing stored the value is 0, and this session's start becomes the first launch,
        // so both times are equal in that session.
        if (m_firstLaunchMs <= 0) Config.Set(FirstLaunchMsKey, m_firstLaunchMs = m_sessionStartMs);
        TrackGameEvent("app_open");
        if (AdSdks.Mediation != null) BeginStart();
    }

    public override void OnLateCreate()
    {
        base.OnLateCreate();
        if (AdSdks.Mediation != null) WarmUpScripts();
    }

    public override void OnUpdate()
    {
        base.OnUpdate();
        DrainCallbacks();
        // Read once, before the loop. An action that schedules itself again without delay gets a
        // due time just above this one, so the loop ends instead of spinning.
        double now = Time.SinceStart;
        while (m_scheduled.TryPeek(out _, out double dueAt) && dueAt <= now) Run(m_scheduled.Dequeue());
        PollReachability(now);
    }

    public override void OnFocus(bool hasFocus)
    {
        base.OnFocus(hasFocus);
        m_interstitialWatchdog.OnFocusChanged(hasFocus);
        m_rewardedWatchdog.OnFocusChanged(hasFocus);
        if (!hasFocus || !AdsSdkInitialized) return;
        // Must come before the refill: a load whose result is still queued would otherwise look
        // stuck and be requested again.
        DrainCallbacks();
        m_cpm?.RefillAfterFocus();
    }

    public override void OnQuit()
    {
        base.OnQuit();
        AnalyticsManager.TalvenIdReloaded -= OnTalvenIdReloaded;
        SDKManager.PostATT -= OnPostATT;
        m_cpm?.Stop();
        AdSdks.Floor?.Listener = null;
        if (AdsInitialized) Config.RemoveListener<string>(UserIdKey, OnFirebaseUserId);
    }

    /// <summary>
    /// Keeps one failing action from stopping the rest of the queue or the update.
    /// </summary>
    static void Run(Action action)
    {
        try { action(); }
        catch (Exception exception) { Log.Exception(exception); }
    }

    /// <summary>Runs a callback or bookkeeping step and logs its failure, which must not interrupt an ad.</summary>
    static void Guard(string failure, Action action)
    {
        try { action(); }
        catch (Exception exception)
        {
            Log.Exception(new InvalidOperationException($"[AppLovinMaxService] {failure}", exception));
        }
    }

    static T CpmConfigOr<T>(string key, T fallback) where T : notnull
    {
        try { return Config.Get(key, fallback); }
        catch (Exception exception)
        {
            Log.Exception(new InvalidOperationException(
                $"[AppLovinMaxService] CPM config '{key}' is unreadable; using '{fallback}'", exception));
            return fallback;
        }
    }

    static void SavePreference(string key, int value)
    {
        Preferences.SetInt(key, value);
        Preferences.Save();
    }

    void OnMainThread(Action action)
    {
        // On the main thread the action runs at once, ahead of those already queued, and its
        // exception reaches the caller.
        if (MainThread.IsCurrent) action();
        else m_callbackQueue.Enqueue(action);
    }

    /// <summary>In real time, and in the next update at the earliest.</summary>
    void ScheduleOnMainThread(double delaySeconds, Action action) =>
        OnMainThread(() => m_scheduled.Enqueue(action, Math.BitIncrement(Time.SinceStart + delaySeconds)));

    void DrainCallbacks()
    {
        while (m_callbackQueue.TryDequeue(out var action)) Run(action);
    }

    void PollReachability(double now)
    {
        if (now < m_nextReachabilityPollAt) return;
        m_nextReachabilityPollAt = now + ReachabilityPollSeconds;
        bool wasReachable = m_lastReachable;
        ReadDeviceState();
        // Only the change from unreachable to reachable counts, which is why the old value is
        // saved before ReadDeviceState overwrites it. If the network drops and returns again
        // within the two seconds, the pending flag keeps it to one refill.
        if (wasReachable || !m_lastReachable || m_reachabilityKickPending || m_cpm == null) return;
        m_reachabilityKickPending = true;
        ScheduleOnMainThread(ReachabilityKickSeconds, RefillAfterReachability);
    }

    void RefillAfterReachability()
    {
        // Cleared first, so that a refill that throws doesn't block later ones.
        m_reachabilityKickPending = false;
        m_cpm?.RefillAfterReachability();
    }

    void ReadDeviceState()
    {
        AdDeviceState.Refresh();
        m_lastReachable = Platform.Network.Reachability != Reachability.None;
    }
}
