namespace Core.Texts;

/// <summary>Times as players read them: "45m", "2h 5m", "3d 4h", "14:59". The space between two parts belongs to their texts.</summary>
public static class DurationFormat
{
    const int MinutesPerHour = 60;
    const int MinutesPerDay = 24 * MinutesPerHour;

    public static string Minutes(long n) => Part("duration.minutes", n).TrimEnd();

    public static string Hours(long n) => Part("duration.hours", n).TrimEnd();

    public static string Days(long n) => Part("duration.days", n).TrimEnd();

    public static string HoursMinutes(long minutes) => minutes < MinutesPerHour
        ? Minutes(Math.Max(minutes, 0))
        : Pair("duration.hours", minutes / MinutesPerHour, "duration.minutes", minutes % MinutesPerHour);

    /// <summary>Days and hours once it is more than a day.</summary>
    public static string AdRemoval(long minutes) => minutes <= MinutesPerDay
        ? HoursMinutes(minutes)
        : Pair("duration.days", minutes / MinutesPerDay, "duration.hours", minutes % MinutesPerDay / MinutesPerHour);

    /// <summary>The largest unit that isn't zero, and the next: "2d 3h", "14m 59s", "45s".</summary>
    public static string TwoUnits(TimeSpan time) =>
        time.Days > 0 ? Pair("duration.days", time.Days, "duration.hours", time.Hours)
        : time.Hours > 0 ? Pair("duration.hours", time.Hours, "duration.minutes", time.Minutes)
        : time.Minutes > 0 ? Pair("duration.minutes", time.Minutes, "duration.seconds", time.Seconds)
        : Part("duration.seconds", time.Seconds);

    /// <summary>As on a clock: "09:59", and with hours "01:02:05".</summary>
    public static string Clock(long seconds, bool alwaysShowHours = false)
    {
        string minutes = $"{seconds % 3600 / 60:00}:{seconds % 60:00}";
        return alwaysShowHours || seconds >= 3600 ? $"{seconds / 3600:00}:{minutes}" : minutes;
    }

    /// <summary>The smaller part is left out when it is zero.</summary>
    static string Pair(string largeKey, long large, string smallKey, long small) =>
        (Part(largeKey, large) + (small != 0 ? Part(smallKey, small) : "")).TrimEnd();

    static string Part(string key, long n) => Loc.Get(key, ("n", n));
}
