namespace Engine.Loop;

/// <summary>A clock that only moves when told to, for tests and for playing faster than real time.</summary>
public sealed class ManualTimeProvider(DateTimeOffset start) : TimeProvider
{
    readonly List<Timer> m_timers = [];
    TimeSpan m_elapsed;

    /// <summary>Shifts the wall clock relative to the stopwatch, as when a player sets the machine's clock.</summary>
    public TimeSpan WallClockOffset { get; set; }

    public TimeZoneInfo Zone { get; set; } = TimeZoneInfo.Utc;

    public override long TimestampFrequency => TimeSpan.TicksPerSecond;

    public override TimeZoneInfo LocalTimeZone => Zone;

    /// <summary>Timers that become due are called before this returns, the earliest first.</summary>
    public void Advance(TimeSpan time)
    {
        m_elapsed += time;
        while (TakeDueTimer() is { } timer) timer.Ring();
    }

    public override long GetTimestamp() => m_elapsed.Ticks;

    public override DateTimeOffset GetUtcNow() => start + m_elapsed + WallClockOffset;

    /// <summary>For the delays and timeouts of tasks. It fires once: a period is not supported.</summary>
    public override ITimer CreateTimer(TimerCallback callback, object? state, TimeSpan dueTime, TimeSpan period)
    {
        var timer = new Timer(this, callback, state);
        timer.Change(dueTime, period);
        return timer;
    }

    Timer? TakeDueTimer()
    {
        lock (m_timers)
        {
            Timer? first = null;
            foreach (var timer in m_timers)
            {
                if (timer.Due <= m_elapsed && (first == null || timer.Due < first.Due)) first = timer;
            }

            if (first != null) m_timers.Remove(first);
            return first;
        }
    }

    sealed class Timer(ManualTimeProvider clock, TimerCallback callback, object? state) : ITimer
    {
        public TimeSpan Due { get; private set; }

        public void Ring() => callback(state);

        public bool Change(TimeSpan dueTime, TimeSpan period)
        {
            if (period > TimeSpan.Zero) throw new NotSupportedException("A manual clock has no periodic timers.");
            lock (clock.m_timers)
            {
                clock.m_timers.Remove(this);
                Due = clock.m_elapsed + dueTime;
                if (dueTime != Timeout.InfiniteTimeSpan) clock.m_timers.Add(this);
            }

            return true;
        }

        public void Dispose() => Change(Timeout.InfiniteTimeSpan, Timeout.InfiniteTimeSpan);

        public ValueTask DisposeAsync()
        {
            Dispose();
            return default;
        }
    }
}
