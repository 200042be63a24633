using System.Globalization;
using Core.Gameplay;
using DorvoBrumo.Retention;
using Engine.Loop;

namespace Core.Notifications;

/// <summary>The player's state at the moment of leaving, and the history of earlier notifications. Times are local.</summary>
/// <param name="Now">To the minute.</param>
/// <param name="PersonalHour">The hour at which the player usually plays; -1 if that isn't known.</param>
public sealed record NotifContext(
    DateTime Now, int PersonalHour = -1, int CurrentLevel = 1, int LastFailedLevel = 0, int ConsecutiveFails = 0,
    bool LastActionWasFail = false)
{
    const string MinuteFormat = "yyyyMMddHHmm";
    const int DefaultHour = 20;

    /// <summary>The hours at which the player has opened the game in the last week.</summary>
    const string SessionHoursKey = "notif_session_hours";
    const string HourFormat = "yyyyMMddHH";
    const int HistoryDays = 7, LeastSamples = 3;

    /// <summary>What was scheduled, against which a day's budget is counted.</summary>
    const string LedgerKey = "notif_ledger";
    const int LedgerDays = 14;

    public static int DailyBudget => Math.Max(Config.Get("notif_daily_budget", 4), 1);

    public static bool NightOwlClamp => Config.Get("notif_night_owl_clamp", true);

    public static DateTime LocalNow => Truncate(Time.LocalNow.DateTime);

    public bool IsInstallDay => Config.Get(RetentionAnalyticsService.FirstLaunchMsKey, 0.0) is > 0 and var firstLaunch
        && ToLocalMinute((long)firstLaunch).Date == Now.Date;

    public static NotifContext Capture() => new(
        LocalNow, ComputePersonalHour(LocalNow), PlayerLevel.Value, Config.Get(LevelCounters.LastLevelKey, 0),
        Config.Get(LevelCounters.FailsKey, 0), Config.Get(LevelCounters.LastActionKey, 0) == 1);

    /// <summary>The player's usual hour on that day.</summary>
    public DateTime RawDailyFire(DateTime date) =>
        date.Date.AddHours(PersonalHour < 0 ? DefaultHour : PersonalHour).AddMinutes(StableJitter(date, 100, 60));

    public static bool KindEnabled(string kind) => Config.Get($"notif_{kind}_enabled", true);

    public static DateTime Truncate(DateTime time) => new(time.Ticks - time.Ticks % TimeSpan.TicksPerMinute);

    public static DateTime ToLocalMinute(long unixMs) =>
        Truncate(TimeZoneInfo.ConvertTime(DateTimeOffset.FromUnixTimeMilliseconds(unixMs), Time.Provider.LocalTimeZone).DateTime);

    /// <summary>
    /// Below the modulus, and the same all day, so that a planned time doesn't wander from one plan to the next.
    /// </summary>
    public static int StableJitter(DateTime date, int id, int modulus)
    {
        uint hash = unchecked((uint)((date.Year * 10_000 + date.Month * 100 + date.Day) ^ id) * 2_654_435_761);
        return (int)((hash ^ (hash >> 13)) % (uint)Math.Max(modulus, 1));
    }

    public static bool SentOnce(string key) => Config.Get("notif_once_" + key, 0) == 1;

    public static void MarkOnce(string key) => Config.Set("notif_once_" + key, 1);

    public static void ClearOnce(string key) => Config.Set("notif_once_" + key, 0);

    public static bool CopyFamilyUsedWithin24h(string family, DateTime at) =>
        Parse(Config.Get("notif_copyfam_" + family, ""), MinuteFormat) is { } last && (at - last).Duration() < TimeSpan.FromDays(1);

    public static void MarkCopyFamily(string family, DateTime fireAt) =>
        Config.Set("notif_copyfam_" + family, Format(fireAt, MinuteFormat));

    public static void RecordSessionStart(DateTime now) => AddHours(now, now.Date.AddHours(now.Hour));

    /// <summary>The most frequent hour (the later one on a tie); -1 with too few samples.</summary>
    public static int ComputePersonalHour(DateTime now) => ReadHours(now) is { Count: >= LeastSamples } hours
        ? hours.CountBy(static start => start.Hour).MaxBy(static hour => (hour.Value, hour.Key)).Key
        : -1;

    public static int DebugPersonalHour() => ComputePersonalHour(LocalNow);

    public static void DebugSeedPersonalHour(int hour) => AddHours(LocalNow,
        [.. Enumerable.Range(0, LeastSamples).Select(
            daysAgo => LocalNow.Date.AddDays(-daysAgo).AddHours(Math.Clamp(hour, 0, 23)))]);

    /// <summary>Damaged entries are skipped.</summary>
    public static List<LedgerEntry> ReadLedger()
    {
        var ledger = new List<LedgerEntry>();
        foreach (string entry in (Config.Get(LedgerKey, "") ?? "").Split(';'))
        {
            if (entry.Split(',') is [var stamp, var id, var kind, .. var rest] && Parse(stamp, MinuteFormat) is { } fireAt
                && int.TryParse(id, CultureInfo.InvariantCulture, out int number))
            {
                ledger.Add(new LedgerEntry(fireAt, number, kind, rest.FirstOrDefault()));
            }
        }

        return ledger;
    }

    public static void WriteLedger(IEnumerable<LedgerEntry> entries) => Config.Set(LedgerKey,
        string.Join(';',
            entries.Select(static entry => $"{Format(entry.FireAt, MinuteFormat)},{entry.Id},{entry.Kind},{entry.OnceKey}")));

    /// <summary>Keeps what has been shown in the last two weeks.</summary>
    /// <param name="removed">The reminders that weren't due yet.</param>
    public static List<LedgerEntry> RefundFutureAndPrune(DateTime now, out List<LedgerEntry> removed)
    {
        var ledger = ReadLedger();
        removed = ledger.FindAll(entry => entry.FireAt > now);
        if (ledger.RemoveAll(entry => entry.FireAt > now || entry.FireAt < now.Date.AddDays(-LedgerDays)) > 0)
            WriteLedger(ledger);
        return ledger;
    }

    public static string Format(DateTime time, string format) => time.ToString(format, CultureInfo.InvariantCulture);

    public static DateTime? Parse(string? text, string format) =>
        DateTime.TryParseExact(text, format, CultureInfo.InvariantCulture, DateTimeStyles.None, out var time) ? time : null;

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

    public readonly record struct LedgerEntry(DateTime FireAt, int Id, string Kind, string? OnceKey = null);
}
