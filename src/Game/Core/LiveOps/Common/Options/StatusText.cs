using System.Globalization;

namespace Core.LiveOps;

/// <summary>Times and flags as the status rows of the options panel write them.</summary>
public static class StatusText
{
    public static string FormatUtc(long unixMs) => unixMs > 0 ? Format(unixMs) + "Z" : "-";

    public static string FormatLocal(long unixMs) =>
        unixMs > 0 ? Format(unixMs + FixedPeriodSchedule.LocalUtcOffsetMs(unixMs)) + " local" : "-";

    public static string YesOrNo(bool value) => value ? "yes" : "no";

    static string Format(long ms) =>
        DateTimeOffset.FromUnixTimeMilliseconds(ms).ToString("ddd dd MMM HH:mm", CultureInfo.InvariantCulture);
}
