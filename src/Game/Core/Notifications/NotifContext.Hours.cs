namespace Core.Notifications;

/// <summary>The hours of day at which the player opened the game in the last week.</summary>
public sealed partial record NotifContext
{
    const string SessionHoursKey = "notif_session_hours";
    const string HourFormat = "yyyyMMddHH";
    const int HistoryDays = 7, LeastSamples = 3;

    public static void RecordSessionStart(DateTime now) => AddHours(now, now.Date.AddHours(now.Hour));

    /// <summary>The most frequent hour (the later one on a tie); -1 with too few samples.</summary>
    public static int ComputePersonalHour(DateTime now) => ReadHours(now) is { Count: >= LeastSamples } hours
        ? hours.CountBy(static start => start.Hour).MaxBy(static hour => (hour.Value, hour.Key)).Key
        : -1;

    public static int DebugPersonalHour() => ComputePersonalHour(LocalNow);

    public static void DebugSeedPersonalHour(int hour) => AddHours(LocalNow,
        [.. Enumerable.Range(0, LeastSamples).Select(
            daysAgo => LocalNow.Date.AddDays(-daysAgo).AddHours(Math.Clamp(hour, 0, 23)))]);

    static void AddHours(DateTime now, params DateTime[] starts)
    {
        var hours = ReadHours(now);
        if (!starts.All(hours.Contains))
            Config.Set(SessionHoursKey, string.Join(';', hours.Union(starts).Select(static start => Format(start, HourFormat))));
    }

    static List<DateTime> ReadHours(DateTime now) =>
    [
        .. (Config.Get(SessionHoursKey, "") ?? "").Split(';').Select(static stamp => Parse(stamp, HourFormat))
            .OfType<DateTime>().Where(start => start >= now.Date.AddDays(-HistoryDays)),
    ];
}
