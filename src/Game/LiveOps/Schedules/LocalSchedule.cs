using Engine.Loop;

namespace Core.LiveOps;

/// <summary>
/// Lets a schedule follow the player's wall clock instead of UTC. Where that is put forward or back, each window still starts once:
/// when the clock first shows its time, or a later one.
/// </summary>
/// <param name="onClock">Reads the wall clock as if it were UTC.</param>
public sealed class LocalSchedule(IProgressOfferSchedule onClock) : IProgressOfferSchedule
{
    /// <summary>The player's days, from midnight to midnight.</summary>
    public static LocalSchedule Days { get; } = new(new FixedPeriodSchedule(TimeSpan.MillisecondsPerDay, cooldownMs: 0));

    public static long OffsetMs(long utcMs) =>
        (long)Time.Provider.LocalTimeZone.GetUtcOffset(DateTimeOffset.FromUnixTimeMilliseconds(utcMs)).TotalMilliseconds;

    public ProgressOfferWindow Resolve(long nowMs)
    {
        var window = onClock.Resolve(nowMs + OffsetMs(nowMs));

        // A clock that is put back shows some hours twice, with windows that have begun or ended already.
        while ((window.Active ? window.EndMs : window.StartMs) is var next && ToUtc(next) <= nowMs) window = onClock.Resolve(next);
        return new(window.Active, ToUtc(window.StartMs), ToUtc(window.EndMs), ToUtc(window.NextStartMs));
    }

    /// <summary>
    /// When the wall clock first reaches that time. The answer doesn't depend on when it is asked, so a day keeps its start, and
    /// with it its id.
    /// </summary>
    static long ToUtc(long clockMs)
    {
        long before = OffsetMs(clockMs - TimeSpan.MillisecondsPerDay), late = clockMs - before, after = OffsetMs(late);
        if (after == before) return late;
        long early = clockMs - after;
        if (OffsetMs(early) == after) return early;

        // The clock skips this time, so the change itself is the moment.
        while (late - early > 1)
        {
            long middle = early + (late - early) / 2;
            if (OffsetMs(middle) == after) late = middle;
            else early = middle;
        }

        return late;
    }
}
