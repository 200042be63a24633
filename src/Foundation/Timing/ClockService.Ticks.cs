namespace Foundation.Timing;

/// <summary>Advancing the clocks.</summary>
public sealed partial class ClockService
{
    const long TickMs = 1000;

    /// <summary>A longer frame was a pause, not play.</summary>
    const float LongestFrame = 1 / 3f;

    readonly List<ClockCallback> m_callbacks = [];
    readonly List<Clock> m_ticking = new(32);
    float m_accumulatedDeltaTime;
    int m_lastToken;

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

    void Tick()
    {
        LastUpdateTime = Now;
        bool isAnyStored = false;

        // Callbacks may start and stop clocks.
        m_ticking.AddRange(m_clocks.Values);
        foreach (var clock in m_ticking)
        {
            if (clock.IsPaused) continue;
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
        for (int i = 0; i < m_callbacks.Count; i++)
        {
            var callback = m_callbacks[i];
            bool isReached = callback.ClockName == clock.Name
                && time - TickMs < callback.CurrentThreshold && callback.CurrentThreshold <= time;
            if (!isReached) continue;
            if (callback.Repeat) callback.CurrentThreshold = (time / callback.Threshold + 1) * callback.Threshold;
            else m_callbacks.RemoveAt(i--);

            try { callback.Callback(clock, time); }
            catch (Exception e)
            {
                Log.Exception(new AggregateException(
                    "ClockManager.ProcessCallbacks: Error invoking callback for clock " + clock.Name, e));
            }
        }
    }
}
