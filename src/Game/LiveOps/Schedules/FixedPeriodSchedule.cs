using Engine.Loop;

namespace Core.LiveOps;

/// <summary>Windows of one length with one pause between them, counted from an epoch.</summary>
/// <param name="useLocalTime">They follow the player's clock, which moves them when it is put forward or back.</param>
public sealed class FixedPeriodSchedule(long durationMs, long cooldownMs, long epochMs = 0, bool useLocalTime = false)
    : IProgressOfferSchedule
{
    readonly long m_durationMs = Math.Max(1, durationMs);
    readonly long m_periodMs = Math.Max(1, durationMs) + Math.Max(0, cooldownMs);

    /// <summary>The player's days, from midnight to midnight.</summary>
    public static FixedPeriodSchedule LocalDays { get; } = new(TimeSpan.MillisecondsPerDay, cooldownMs: 0, useLocalTime: true);

    public static long LocalUtcOffsetMs(long utcMs) =>
        (long)Time.Provider.LocalTimeZone.GetUtcOffset(DateTimeOffset.FromUnixTimeMilliseconds(utcMs)).TotalMilliseconds;

    public ProgressOfferWindow Resolve(long nowMs)
    {
        long firstMs = epochMs - (useLocalTime ? LocalUtcOffsetMs(nowMs) : 0);
        long cycle = Math.Max(0, (nowMs - firstMs) / m_periodMs);
        return ProgressOfferWindow.At(nowMs, firstMs + cycle * m_periodMs, m_durationMs, m_periodMs);
    }
}
