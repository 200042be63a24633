namespace Engine.Loop;

/// <summary>A clock that only moves when told to, for tests and for playing faster than real time.</summary>
public sealed class ManualTimeProvider(DateTimeOffset start) : TimeProvider
{
    TimeSpan m_elapsed;

    /// <summary>Moved apart from the stopwatch, as when a player sets the clock of the machine.</summary>
    public TimeSpan WallClockOffset { get; set; }

    public override long TimestampFrequency => TimeSpan.TicksPerSecond;

    public override TimeZoneInfo LocalTimeZone => TimeZoneInfo.Utc;

    public void Advance(TimeSpan time) => m_elapsed += time;

    public override long GetTimestamp() => m_elapsed.Ticks;

    public override DateTimeOffset GetUtcNow() => start + m_elapsed + WallClockOffset;
}
