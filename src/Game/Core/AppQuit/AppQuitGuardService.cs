using Core.Economy;
using Engine.Loop;

namespace Core.AppQuit;

/// <summary>
/// Sees to it that ending the program doesn't save a player from losing. When the player looks away, each guard notes what is
/// at stake. If the player comes back, the notes are thrown away; if the next thing is a new start, the guards get them.
/// The game runs on in a window without focus, so the notes are kept up to date: a last shot may still win the level.
/// </summary>
public sealed class AppQuitGuardService : Service<AppQuitGuardService>
{
    const string SessionCounterKey = "app_session_counter";
    const string CollectionName = "app_quit_guards";

    readonly Dictionary<string, IAppQuitGuard> m_guards = [];

    /// <summary>Notes of the last run whose guards haven't registered yet.</summary>
    readonly Dictionary<string, QuitGuardRecord> m_pending = [];

    /// <summary>The stored payloads by guard key, so that an unchanged note isn't written again.</summary>
    readonly Dictionary<string, string> m_captured = [];

    LocalCache<QuitGuardRecord>? m_cache;
    long m_session;
    SecondsTick m_tick;

    /// <summary>After the guards, which register when they are created late.</summary>
    public override int ExecutionOrder => 1000;

    public override bool NeedsUpdate => true;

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
            // First: whatever happens from here on, nobody is charged twice.
            Cache.Delete(marker.GuardKey);
            if (marker.Session != m_session - 1) continue;
            if (m_guards.TryGetValue(marker.GuardKey, out var guard)) Deliver(guard, marker);
            else m_pending[marker.GuardKey] = marker;
        }
    }
}
