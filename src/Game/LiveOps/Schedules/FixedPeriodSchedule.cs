namespace Core.LiveOps;

/// <summary>Windows of one length with one pause between them, counted from an epoch.</summary>
public sealed class FixedPeriodSchedule(long durationMs, long cooldownMs, long epochMs = 0) : IProgressOfferSchedule
{
    readonly long m_durationMs = Math.Max(1, durationMs);
    readonly long m_periodMs = Math.Max(1, durationMs) + Math.Max(0, cooldownMs);

    public ProgressOfferWindow Resolve(long nowMs)
    {
        long cycle = Math.Max(0, (nowMs - epochMs) / m_periodMs);
        return ProgressOfferWindow.At(nowMs, epochMs + cycle * m_periodMs, m_durationMs, m_periodMs);
    }
}
