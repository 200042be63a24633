namespace Core.LiveOps;

/// <summary>Windows of one length with one pause between them, counted from an epoch.</summary>
/// <param name="useLocalTime">The windows follow the player's wall clock instead of UTC.</param>
public sealed class FixedPeriodSchedule(long durationMs, long cooldownMs, long epochMs = 0, bool useLocalTime = false)
    : IProgressOfferSchedule
{
    readonly long m_durationMs = Math.Max(1, durationMs);
    readonly long m_periodMs = Math.Max(1, durationMs) + Math.Max(0, cooldownMs);

    public static long LocalUtcOffsetMs(long nowMs) =>
        (long)Engine.Loop.Time.Provider.LocalTimeZone.GetUtcOffset(
            DateTimeOffset.FromUnixTimeMilliseconds(nowMs)).TotalMilliseconds;

    public ProgressOfferWindow Resolve(long nowMs)
    {
        long epoch = epochMs - (useLocalTime ? LocalUtcOffsetMs(nowMs) : 0);
        long cycle = Math.Max(0, (nowMs - epoch) / m_periodMs);
        return ProgressOfferWindow.At(nowMs, epoch + cycle * m_periodMs, m_durationMs, m_periodMs);
    }
}
