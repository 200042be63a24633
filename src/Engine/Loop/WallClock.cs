namespace Engine.Loop;

/// <summary>
/// The machine's clock, but it never goes back. Where that one is set back, or begins in the year 2000 for lack of a battery, time
/// goes on evenly from its last moment until the machine's has caught up.
/// </summary>
public sealed class WallClock(TimeProvider machine)
{
    /// <summary>
    /// A clock that comes so close to the game's time was set right. Otherwise the machine has slept, and all that time has passed.
    /// </summary>
    static readonly TimeSpan s_closeBy = TimeSpan.FromMinutes(1);

    readonly Lock m_gate = new();
    DateTimeOffset m_last;
    TimeSpan m_ahead;

    public DateTimeOffset UtcNow => Read().Now;

    /// <returns>The time, and what it is ahead of the machine's.</returns>
    public (DateTimeOffset Now, TimeSpan Ahead) Read()
    {
        lock (m_gate)
        {
            var now = machine.GetUtcNow();
            if (now >= m_last) m_ahead = TimeSpan.Zero;
            else if (now + m_ahead < m_last || (m_ahead > s_closeBy && m_last - now < s_closeBy)) m_ahead = m_last - now;
            return (m_last = now + m_ahead, m_ahead);
        }
    }

    /// <summary>Goes on from what <see cref="Read"/> gave in an earlier run or on another machine, unless that has passed.</summary>
    public void GoOnFrom(DateTimeOffset last, TimeSpan ahead = default)
    {
        lock (m_gate)
        {
            if (last > m_last) (m_last, m_ahead) = (last, ahead);
        }
    }
}
