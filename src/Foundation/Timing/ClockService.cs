namespace Foundation.Timing;

/// <summary>
/// Named clocks that run during play: a second at a time, by frame time, not wall-clock time, and only while the game has the
/// focus. Persistent ones go on after a restart; a program that is killed loses a second or two.
/// </summary>
public sealed partial class ClockService : Service<ClockService>
{
    readonly Dictionary<string, Clock> m_clocks = new(32);

    /// <summary>Before all who might start a clock when they are created.</summary>
    public override int ExecutionOrder => -11;

    public static long Now => TimeUtility.UnixMilliseconds;

    public bool HasFocus { get; private set; }

    /// <summary>A clock of that name that is already running is left as it is.</summary>
    public void StartClock(string name, bool isPersistent, bool includeOfflineTime = false)
    {
        if (includeOfflineTime) throw new NotSupportedException("ClockManager.StartClock: includeOfflineTime is not supported.");
        long now = Now;
        var clock = new Clock { Name = name, IsPersistent = isPersistent, StartTime = now, LastSavedTime = now };
        if (!m_clocks.TryAdd(name, clock))
        {
            Log.Warning($"ClockManager.StartClock: Clock with name {name} already exists. Skipping.");
            return;
        }

        if (!isPersistent) return;
        Save(clock);
        SaveNames();
    }

    public void PauseClock(string name) => SetPaused(name, true);

    public void ResumeClock(string name) => SetPaused(name, false);

    /// <summary>Removes the clock.</summary>
    /// <returns>The milliseconds that it had counted.</returns>
    public long StopClock(string name)
    {
        if (!m_clocks.Remove(name, out var clock))
            throw new InvalidOperationException($"ClockManager.StopClock: Clock with name {name} does not exist.");

        if (clock.IsPersistent)
        {
            Config.Delete(name);
            SaveNames();
        }
        return clock.AccumulatedTime;
    }

    public bool ClockExists(string name) => m_clocks.ContainsKey(name);

    public bool TryGetClock(string name, out Clock? clock) => m_clocks.TryGetValue(name, out clock);

    /// <summary>Milliseconds.</summary>
    public long GetElapsedTime(string name) => m_clocks.TryGetValue(name, out var clock)
        ? clock.AccumulatedTime
        : throw new InvalidOperationException($"ClockManager.GetElapsedTime: Clock with name {name} does not exist.");

    public void SetElapsedTime(string name, long elapsedTime)
    {
        if (!m_clocks.TryGetValue(name, out var clock)) return;
        clock.AccumulatedTime = elapsedTime;
        if (clock.IsPersistent) Save(clock);
    }

    void SetPaused(string name, bool isPaused)
    {
        if (!m_clocks.TryGetValue(name, out var clock)) return;
        clock.IsPaused = isPaused;
        if (clock.IsPersistent) Save(clock);
    }
}
