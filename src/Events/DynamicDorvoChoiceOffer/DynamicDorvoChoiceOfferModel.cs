namespace Core.LiveOps.DynamicDorvoChoiceOffer;

/// <summary>The calendar of the skins. It reads neither a clock nor settings.</summary>
public static class DynamicDorvoChoiceOfferModel
{
    const long HourMs = TimeSpan.MillisecondsPerHour, DayMs = TimeSpan.MillisecondsPerDay, WeekMs = 7 * DayMs;

    /// <summary>
    /// Of the open windows the one that opened first, else the one that opens next; ties go to the earlier entry.
    /// </summary>
    public static string? ScheduledVariant(long nowMs, List<ScheduleEntry> entries)
    {
        // An open window has started, and a closed one is always the coming one, so the earliest start decides both.
        var (best, bestStartMs) = ((string?)null, long.MaxValue);
        foreach (var entry in entries)
        {
            long startMs = entry.WindowAt(nowMs).StartMs;
            if (startMs < bestStartMs) (best, bestStartMs) = (entry.Id, startMs);
        }

        return best;
    }

    /// <summary>For two windows on the same clock. One that ends as the other begins doesn't overlap it.</summary>
    public static bool WindowsOverlap(ScheduleEntry a, ScheduleEntry b) =>
        IntoWeek(b.OpensAtMs - a.OpensAtMs) < a.LengthMs || IntoWeek(a.OpensAtMs - b.OpensAtMs) < b.LengthMs;

    static long IntoWeek(long ms) => (ms % WeekMs + WeekMs) % WeekMs;

    /// <summary>The weekly sale window of a skin.</summary>
    /// <param name="UtcOffsetMs">0 for a window in UTC, else that of the device just now.</param>
    public readonly record struct ScheduleEntry(string Id, DayOfWeek StartDay, int StartHour, long WindowMs, long UtcOffsetMs)
    {
        /// <summary>One of its openings, on its own clock. Unix time began on a Thursday.</summary>
        internal long OpensAtMs => (StartDay - DayOfWeek.Thursday) * DayMs + Math.Clamp(StartHour, 0, 23) * HourMs;

        internal long LengthMs => Math.Clamp(WindowMs, HourMs, WeekMs);

        /// <summary>The window that is open, else the next one.</summary>
        public DynamicDorvoChoiceOfferWindow WindowAt(long nowMs)
        {
            long startMs = nowMs - IntoWeek(nowMs + UtcOffsetMs - OpensAtMs);
            if (nowMs >= startMs + LengthMs) startMs += WeekMs;
            return new(startMs, startMs + LengthMs);
        }
    }
}
