namespace Core.LiveOps;

/// <summary>
/// One window a week, between two weekdays and times of UTC. An end equal to the start makes it the whole week.
/// </summary>
public sealed class WeeklyWindowSchedule(DayOfWeek startDay, TimeSpan startTime, DayOfWeek endDay, TimeSpan endTime)
    : IProgressOfferSchedule
{
    const long WeekMs = 7 * TimeSpan.MillisecondsPerDay;

    readonly long m_spanMs =
        DaysFrom(startDay, endDay) * TimeSpan.MillisecondsPerDay + (long)(endTime - startTime).TotalMilliseconds;

    public static long ToUnixMs(DateTime utc) => new DateTimeOffset(utc.Ticks, TimeSpan.Zero).ToUnixTimeMilliseconds();

    public ProgressOfferWindow Resolve(long nowMs)
    {
        var now = DateTimeOffset.FromUnixTimeMilliseconds(nowMs).UtcDateTime;
        long startMs = ToUnixMs(now.Date.AddDays(-DaysFrom(startDay, now.DayOfWeek)) + startTime);
        if (startMs > nowMs) startMs -= WeekMs;
        return ProgressOfferWindow.At(nowMs, startMs, m_spanMs > 0 ? m_spanMs : m_spanMs + WeekMs, WeekMs);
    }

    static int DaysFrom(DayOfWeek from, DayOfWeek to) => (to - from + 7) % 7;
}
