using Engine.Loop;

namespace Foundation.JS;

/// <summary>Ends a run that takes too long. The interpreter's own limit would bypass <see cref="Time.Provider"/>.</summary>
sealed class TimeLimit(TimeSpan longest) : Jint.Constraint
{
    readonly TimeProvider m_clock = Time.Provider;
    long m_startedAt = Time.Provider.GetTimestamp();

    public override void Reset() => m_startedAt = m_clock.GetTimestamp();

    public override void Check()
    {
        if (m_clock.GetElapsedTime(m_startedAt) > longest) throw new TimeoutException($"The script ran longer than {longest}.");
    }
}
