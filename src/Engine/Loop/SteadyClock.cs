namespace Engine.Loop;

/// <summary>
/// A wall clock that goes on evenly when somebody sets the machine's. It compares that with the time since the boot: where the
/// two disagree, the machine's clock was set, and the difference goes into <see cref="Correction"/>.
/// </summary>
public sealed class SteadyClock
{
    /// <summary>Smaller differences are measuring errors, or the network's gentle corrections.</summary>
    public static readonly TimeSpan Tolerance = TimeSpan.FromSeconds(1);

    readonly Lock m_gate = new();
    readonly TimeProvider m_provider;
    DateTimeOffset m_machine;
    TimeSpan m_sinceBoot, m_correction;

    public SteadyClock(TimeProvider provider)
    {
        m_provider = provider;
        (m_machine, m_sinceBoot) = (provider.GetUtcNow(), SinceBoot);
    }

    public DateTimeOffset UtcNow
    {
        get
        {
            var (machine, correction) = Read();
            return machine + correction;
        }
    }

    /// <summary>What this clock is ahead of the machine's. 0 unless that was set while the program ran.</summary>
    public TimeSpan Correction
    {
        get => Read().Correction;
        set
        {
            lock (m_gate)
            {
                Read();
                m_correction = value;
            }
        }
    }

    /// <summary>Runs forward only, also while the machine sleeps.</summary>
    public TimeSpan SinceBoot => m_provider is MachineClock machine ? machine.SinceBoot
        : m_provider.GetElapsedTime(0, m_provider.GetTimestamp());

    /// <summary>Different after each boot; empty where the system doesn't tell.</summary>
    public string BootId => m_provider is MachineClock machine ? machine.BootId : "";

    /// <inheritdoc cref="MachineClock.IsSynchronized"/>
    public bool? IsSynchronized => m_provider is MachineClock machine ? machine.IsSynchronized : null;

    /// <summary>How far two readings that lie so far apart may disagree without the clock having been set.</summary>
    public static TimeSpan ToleranceOver(TimeSpan passed) => Tolerance + passed / 1000;

    (DateTimeOffset Machine, TimeSpan Correction) Read()
    {
        lock (m_gate)
        {
            var (machine, sinceBoot) = (m_provider.GetUtcNow(), SinceBoot);
            var passed = sinceBoot - m_sinceBoot;
            var jump = machine - m_machine - passed;
            (m_machine, m_sinceBoot) = (machine, sinceBoot);
            if (jump.Duration() > ToleranceOver(passed)) m_correction -= jump;
            if (m_correction.Duration() <= Tolerance) m_correction = TimeSpan.Zero;
            return (machine, m_correction);
        }
    }
}
