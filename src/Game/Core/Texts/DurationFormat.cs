namespace Core.Texts;

/// <summary>Times as players read them: "45m", "2h 5m", "3d 4h". The space between two parts belongs to their texts.</summary>
public static class DurationFormat
{
    const int MinutesPerHour = 60;
    const int MinutesPerDay = 24 * MinutesPerHour;

    public static string Minutes(long n) => Part("duration.minutes", n).TrimEnd();

    public static string Hours(long n) => Part("duration.hours", n).TrimEnd();

    public static string Days(long n) => Part("duration.days", n).TrimEnd();

    public static string HoursMinutes(long minutes)
    {
        if (minutes < MinutesPerHour) return Minutes(Math.Max(minutes, 0));
        string hours = Part("duration.hours", minutes / MinutesPerHour);
        return minutes % MinutesPerHour == 0 ? hours.TrimEnd() : hours + Minutes(minutes % MinutesPerHour);
    }

    /// <summary>Days and hours once it is more than a day.</summary>
    public static string AdRemoval(long minutes)
    {
        if (minutes <= MinutesPerDay) return HoursMinutes(minutes);
        string days = Part("duration.days", minutes / MinutesPerDay);
        long hours = minutes % MinutesPerDay / MinutesPerHour;
        return hours == 0 ? days.TrimEnd() : days + Hours(hours);
    }

    static string Part(string key, long n) => Loc.Get(key, ("n", n));
}
