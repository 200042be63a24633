using Engine.Loop;

namespace Core.AppQuit;

/// <summary>
/// Keeps a player from avoiding a loss by killing the program. When the game loses focus, each guard's state is saved. The
/// records are deleted when the player returns; after a restart they are passed to the guards. The game keeps running in an
/// unfocused window, so the records are kept current: a last shot may still win the level.
/// </summary>
public sealed class AppQuitGuardService : Service<AppQuitGuardService>
{
    const string SessionCounterKey = "app_session_counter";
    const string CollectionName = "app_quit_guards";

    readonly Dictionary<string, IAppQuitGuard> m_guards = [];

    /// <summary>Records from the last run whose guards haven't registered yet.</summary>
    readonly Dictionary<string, QuitGuardRecord> m_pending = [];

    /// <summary>The stored payloads by guard key, so that an unchanged record isn't written again.</summary>
    readonly Dictionary<string, string> m_captured = [];

    LocalCache<QuitGuardRecord>? m_cache;
    long m_session;
    SecondsTick m_tick;

    /// <summary>After the guards, which register when they are created late.</summary>
    public override int ExecutionOrder => 1000;

    LocalCache<QuitGuardRecord> Cache => m_cache ??= new LocalCache<QuitGuardRecord>(CollectionName);

    public override void OnCreate()
    {
        base.OnCreate();
        m_session = Config.Get(SessionCounterKey, 0L) + 1;
        Config.Set(SessionCounterKey, m_session);
        GlobalSave.SaveToDisk();
    }

    public override void OnLateCreate()
    {
        base.OnLateCreate();
        ProcessMarkers();
    }

    public override void OnFocus(bool hasFocus)
    {
        base.OnFocus(hasFocus);
        if (hasFocus) ProcessMarkers();
        else CaptureMarkers();
    }

    public override void OnUpdate()
    {
        if (!App.HasFocus && m_tick.Next()) CaptureMarkers();
    }

    public override void OnQuit() => CaptureMarkers();

    public void Register(IAppQuitGuard guard)
    {
        m_guards[guard.GuardKey] = guard;
        if (m_pending.Remove(guard.GuardKey, out var marker)) Deliver(guard, marker);
    }

    static void Deliver(IAppQuitGuard guard, QuitGuardRecord marker) =>
        guard.OnAbruptQuit(marker.Payload, new DateTime(marker.QuitTimeTicks, DateTimeKind.Utc));

    void CaptureMarkers()
    {
        foreach (var (key, guard) in m_guards)
        {
            if (!guard.TryCaptureState(out string? payload))
            {
                if (m_captured.Remove(key)) Cache.Delete(key);
                continue;
            }

            payload ??= "";
            if (m_captured.GetValueOrDefault(key) == payload) continue;
            m_captured[key] = payload;
            Cache.CreateOrUpdate(key, new QuitGuardRecord
            {
                GuardKey = key,
                Session = m_session,
                QuitTimeTicks = Time.UtcNow.UtcTicks,
                Payload = payload,
            });
        }
    }

    void ProcessMarkers()
    {
        m_captured.Clear();
        foreach (var marker in Cache.GetAll().ToArray())
        {
            // Deleted first, so that a crash from here on can't charge the player twice.
            Cache.Delete(marker.GuardKey);
            if (marker.Session != m_session - 1) continue;
            if (m_guards.TryGetValue(marker.GuardKey, out var guard)) Deliver(guard, marker);
            else m_pending[marker.GuardKey] = marker;
        }
    }
}

/// <summary>A guard's state, saved when the game lost focus.</summary>
public sealed class QuitGuardRecord
{
    public string GuardKey { get; set; } = "";

    /// <summary>The run that wrote it.</summary>
    public long Session { get; set; }

    /// <summary>UTC.</summary>
    public long QuitTimeTicks { get; set; }

    public string Payload { get; set; } = "";
}

/// <summary>A feature with state that a player must not be able to protect by killing the program.</summary>
public interface IAppQuitGuard
{
    /// <summary>Unique among all guards.</summary>
    string GuardKey { get; }

    /// <summary>False if nothing is at stake now.</summary>
    bool TryCaptureState(out string? payload);

    /// <summary>Called after a run that ended with something at stake, with the payload and the time of its capture.</summary>
    void OnAbruptQuit(string payload, DateTime quitTimeUtc);
}
