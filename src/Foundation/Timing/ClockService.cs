using System.Text.Json;

namespace Foundation.Timing;

/// <summary>
/// Named clocks that run during play: a second at a time, by frame time, not wall-clock time, and only while the game has the
/// focus. Persistent ones go on after a restart; a program that is killed loses a second or two.
/// </summary>
public sealed class ClockService : Service<ClockService>
{
    const string LastUpdateTimeKey = "ClockManager_LastUpdateTime";

    /// <summary>Lists the persistent clocks, each of which is kept under its own name.</summary>
    const string ClockNamesKey = "ClockManager_ClockNames";

    const string NameEnd = "%!%";
    const long TickMs = 1000;

    /// <summary>A longer frame was a pause, not play.</summary>
    const float LongestFrame = 1 / 3f;

    readonly Dictionary<string, Clock> m_clocks = new(32);
    readonly List<ClockCallback> m_callbacks = [];
    readonly List<Clock> m_ticking = new(32);
    readonly List<ClockCallback> m_due = [];
    float m_accumulatedDeltaTime;
    int m_lastToken;

    /// <summary>Before all who might start a clock when they are created.</summary>
    public override int ExecutionOrder => -11;

    public static long Now => TimeUtility.UnixMilliseconds;

    public bool HasFocus { get; private set; }

    /// <summary>When the clocks last advanced, or the player came back.</summary>
    public long LastUpdateTime { get; private set; }

    public override void OnCreate()
    {
        base.OnCreate();
        Reload();
    }

    public override void OnUpdate()
    {
        base.OnUpdate();
        if (!HasFocus) return;
        m_accumulatedDeltaTime += Math.Min(TimeUtility.UnscaledDeltaTime, LongestFrame);
        if (m_accumulatedDeltaTime < 1) return;
        m_accumulatedDeltaTime -= 1;
        Tick();
    }

    public override void OnFocus(bool hasFocus)
    {
        base.OnFocus(hasFocus);
        HasFocus = hasFocus;
        if (!hasFocus) return;

        long away = Math.Max(0, Now - LastUpdateTime);
        LastUpdateTime = Now;
        foreach (var clock in m_clocks.Values)
        {
            if (clock.IncludeOfflineTime && !clock.IsPaused) clock.AccumulatedTime += away;
        }
    }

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

    /// <summary>Takes the clocks as they are stored; those that aren't persistent end.</summary>
    public void Reload()
    {
        LastUpdateTime = Config.Get(LastUpdateTimeKey, Now);
        m_accumulatedDeltaTime = 0;
        m_clocks.Clear();
        foreach (string name in Config.Get(ClockNamesKey, "").Split(NameEnd, StringSplitOptions.RemoveEmptyEntries))
        {
            if (Load(name) is not { } clock) continue;
            clock.Name = name;
            if (!m_clocks.TryAdd(name, clock))
                Log.Warning($"ClockManager.LoadPersistentClocks: Clock with name {name} already exists. Skipping.");
        }
    }

    /// <summary>Calls back when the clock of that name reaches the time, whether there is such a clock yet or not.</summary>
    /// <param name="duration">Milliseconds on the clock, not from now on.</param>
    /// <returns>The id for <see cref="Unsubscribe"/>.</returns>
    public int Subscribe(string clockName, long duration, Action<Clock, long> callback, bool repeat = false)
    {
        m_callbacks.Add(new ClockCallback(++m_lastToken, clockName, duration, repeat, callback));
        return m_lastToken;
    }

    public void Unsubscribe(string clockName, int token) =>
        m_callbacks.RemoveAll(c => c.Token == token && c.ClockName == clockName);

    void SetPaused(string name, bool isPaused)
    {
        if (!m_clocks.TryGetValue(name, out var clock)) return;
        clock.IsPaused = isPaused;
        if (clock.IsPersistent) Save(clock);
    }

    static Clock? Load(string name)
    {
        string json = Config.Get(name, "");
        if (json.Length == 0) return null;
        try
        {
            return JsonSerializer.Deserialize<Clock>(json);
        }
        catch (JsonException e)
        {
            Log.Exception(new InvalidDataException($"Clock {name} can't be read and starts anew.", e));
            return null;
        }
    }

    static void Save(Clock clock) => Config.Set(clock.Name, JsonSerializer.Serialize(clock));

    void SaveLastUpdateTime() => Config.Set(LastUpdateTimeKey, LastUpdateTime);

    void SaveNames()
    {
        var names = StringBuilderPool.Get();
        foreach (var clock in m_clocks.Values)
        {
            if (clock.IsPersistent) names.Append(clock.Name).Append(NameEnd);
        }
        Config.Set(ClockNamesKey, StringBuilderPool.GetStringAndRelease(names));
    }

    void Tick()
    {
        LastUpdateTime = Now;
        bool isAnyStored = false;

        // Callbacks may start and stop clocks.
        m_ticking.AddRange(m_clocks.Values);
        foreach (var clock in m_ticking)
        {
            if (clock.IsPaused || m_clocks.GetValueOrDefault(clock.Name) != clock) continue;
            clock.AccumulatedTime += TickMs;
            if (clock.IsPersistent) Save(clock);
            isAnyStored |= clock.IsPersistent;
            CallBack(clock, clock.AccumulatedTime);
        }

        m_ticking.Clear();
        if (isAnyStored) SaveLastUpdateTime();
    }

    void CallBack(Clock clock, long time)
    {
        foreach (var callback in m_callbacks)
        {
            if (callback.ClockName == clock.Name && time - TickMs < callback.CurrentThreshold && callback.CurrentThreshold <= time)
                m_due.Add(callback);
        }

        foreach (var callback in m_due)
        {
            // An earlier one may have unsubscribed it.
            if (!m_callbacks.Contains(callback)) continue;
            if (callback.Repeat) callback.CurrentThreshold = (time / callback.Threshold + 1) * callback.Threshold;
            else m_callbacks.Remove(callback);

            try { callback.Callback(clock, time); }
            catch (Exception e)
            {
                Log.Exception(new AggregateException(
                    "ClockManager.ProcessCallbacks: Error invoking callback for clock " + clock.Name, e));
            }
        }

        m_due.Clear();
    }
}

/// <summary>A callback for when a clock reaches a time.</summary>
/// <param name="Threshold">Milliseconds on the clock; if it repeats, each whole multiple of them.</param>
sealed record ClockCallback(int Token, string ClockName, long Threshold, bool Repeat, Action<Clock, long> Callback)
{
    public long CurrentThreshold { get; set; } = Threshold;
}
