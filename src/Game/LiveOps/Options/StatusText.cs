using System.Globalization;

namespace Core.LiveOps;

/// <summary>Times and flags as the status rows of the options panel write them.</summary>
public static class StatusText
{
    public static string FormatUtc(long unixMs) => unixMs > 0 ? Format(unixMs) + "Z" : "-";

    public static string FormatLocal(long unixMs) =>
        unixMs > 0 ? Format(unixMs + FixedPeriodSchedule.LocalUtcOffsetMs(unixMs)) + " local" : "-";

    public static string WeeklyWindow(string heading, (int Day, int Hour, int Minute) start, (int Day, int Hour, int Minute) end) =>
        $"{heading}:\n  startDay: {(DayOfWeek)start.Day}\n  startTime: {start.Hour:00}:{start.Minute:00}\n"
        + $"  endDay: {(DayOfWeek)end.Day}\n  endTime: {end.Hour:00}:{end.Minute:00}";

    public static string YesOrNo(bool value) => value ? "yes" : "no";

    static string Format(long ms) =>
        DateTimeOffset.FromUnixTimeMilliseconds(ms).ToString("ddd dd MMM HH:mm", CultureInfo.InvariantCulture);
}
