namespace Core.LiveOps;

/// <summary>A tester's switch that shortens a feature's rounds to minutes.</summary>
/// <param name="prefix">Of its settings, such as "dart_night".</param>
public sealed class DebugWindow(string prefix)
{
    readonly string m_switchKey = prefix + "_debug_duration";
    readonly string m_minutesKey = prefix + "_debug_duration_minutes";
    readonly string m_cooldownKey = prefix + "_debug_cooldown_minutes";

    public bool UseDebugDuration
    {
        get => Config.Get(m_switchKey, false);
        set => Store(m_switchKey, value);
    }

    public int DebugDurationMinutes
    {
        get => Math.Max(1, Config.Get(m_minutesKey, 3));
        set => Store(m_minutesKey, Math.Max(1, value));
    }

    /// <summary>Null while it is off.</summary>
    public long? DurationMs => UseDebugDuration ? DebugDurationMinutes * TimeSpan.MillisecondsPerMinute : null;

    public int DebugCooldownMinutes
    {
        get => Math.Max(0, Config.Get(m_cooldownKey, 1));
        set => Store(m_cooldownKey, Math.Max(0, value));
    }

    static void Store<T>(string key, T value)
    {
        Config.Set(key, value);
        GlobalSave.SaveToDisk();
    }
}
