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
        long clockMs = nowMs + (useLocalTime ? LocalUtcOffsetMs(nowMs) : 0);
        long cycle = Math.Max(0, (clockMs - epochMs) / m_periodMs);
        var window = ProgressOfferWindow.At(clockMs, epochMs + cycle * m_periodMs, m_durationMs, m_periodMs);
        return useLocalTime ? new(window.Active, ToUtc(window.StartMs), ToUtc(window.EndMs), ToUtc(window.NextStartMs)) : window;
    }

    /// <summary>
    /// When the wall clock first reaches that time. The answer doesn't depend on when it is asked, so a day keeps its start, and
    /// with it its id, over a daylight-saving change.
    /// </summary>
    static long ToUtc(long clockMs)
    {
        long before = LocalUtcOffsetMs(clockMs - TimeSpan.MillisecondsPerDay);
        if (LocalUtcOffsetMs(clockMs - before) == before) return clockMs - before;
        long after = LocalUtcOffsetMs(clockMs + TimeSpan.MillisecondsPerDay);
        return clockMs - (LocalUtcOffsetMs(clockMs - after) == after ? after : before);
    }
}
