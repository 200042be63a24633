using System.Diagnostics.CodeAnalysis;
using System.Globalization;
using System.Runtime.CompilerServices;
using System.Text.Json;
using System.Text.Json.Serialization;

namespace Foundation.Timing;

/// <summary>
/// Named countdowns that use wall-clock time, so they continue while the game is closed: new lives, unlimited boosters. One-shot
/// countdowns end once; repeating ones count the periods that have passed since their start.
/// </summary>
public sealed class CountdownService : Service<CountdownService>
{
    const string KeyPrefix = "countdown_v2_";

    /// <summary>Lists the persistent countdowns, each of which is kept under a key of its own.</summary>
    const string NamesKey = "active_countdown_keys";

    const char NameEnd = '%';
    const string LegacyPrefix = "Countdown_";

    readonly Dictionary<string, CountdownData> m_activeCountdowns = new(32);

    /// <summary>Right after the clocks, so that nobody starts a countdown before the saved ones are known.</summary>
    public override int ExecutionOrder => -10;

    public bool DataLoaded { get; private set; }

    static long Now => TimeUtility.UnixMilliseconds;

    public override void OnCreate()
    {
        base.OnCreate();
        Reload();
    }

    /// <summary>Restarts the countdown if there is one of that name already.</summary>
    public void StartCountdown(string name, long durationMs, bool isPersistent)
    {
        if (CountdownExists(name))
            Log.Message($"[CountdownService] Starting countdown {name} that already exists, with duration {durationMs}ms.");
        Start(name, durationMs, 0, isPersistent);
    }

    /// <inheritdoc cref="StartCountdown"/>
    public void StartRepeatingCountdown(string name, long durationMs, bool isPersistent) =>
        Start(name, durationMs, durationMs, isPersistent);

    public void AddTimeToCountdown(string name, long additionalMs)
    {
        var countdown = Get(name);
        countdown.EndTimeMs += additionalMs;
        SaveIfPersistent(name, countdown);
    }

    public void AddOrCreateCountdown(string name, long durationMs, bool isPersistent)
    {
        if (CountdownExists(name)) AddTimeToCountdown(name, durationMs);
        else StartCountdown(name, durationMs, isPersistent);
    }

    /// <summary>True until the end, and as long as it is paused.</summary>
    public bool CountdownExists(string name) =>
        TryGet(name, out var countdown) && (countdown.IsPaused || Now < countdown.EndTimeMs);

    /// <summary>True until it is stopped, however many periods have passed.</summary>
    public bool CountdownExistsRepeating(string name) =>
        TryGet(name, out var countdown) && countdown.EndTimeMs > countdown.StartTimeMs;

    /// <summary>Milliseconds, never below 0.</summary>
    public long GetRemainingTime(string name)
    {
        var countdown = Get(name);
        return Math.Max(0, countdown.EndTimeMs - (countdown.IsPaused ? countdown.PausedAtMs : Now));
    }

    public bool TryGetRemainingTime(string name, out long remainingTimeMs)
    {
        bool exists = CountdownExists(name);
        remainingTimeMs = exists ? GetRemainingTime(name) : 0;
        return exists;
    }

    public void LogAllCountdowns()
    {
        foreach (var (name, countdown) in m_activeCountdowns)
            Log.Message($"[CountdownService] Countdown: {name}, StartTime: {countdown.StartTimeMs}. EndTime: "
                + $"{countdown.EndTimeMs}, Duration: {countdown.DurationMs}, IsPersistent: {countdown.IsPersistent}, IsPaused: "
                + $"{countdown.IsPaused}");
    }

    public void PauseCountdown(string name)
    {
        var countdown = Get(name);
        if (countdown.IsPaused) return;
        countdown.Pause(Now);
        SaveIfPersistent(name, countdown);
    }

    public void ResumeCountdown(string name)
    {
        var countdown = Get(name);
        if (!countdown.IsPaused) return;
        countdown.Resume(Now);
        SaveIfPersistent(name, countdown);
    }

    /// <returns>The milliseconds that were left; 0 if there was no such countdown.</returns>
    public long StopCountdown(string name)
    {
        Config.Delete(KeyOf(name));
        if (!TryGet(name, out var countdown)) return 0;
        long remaining = GetRemainingTime(name);
        m_activeCountdowns.Remove(name);
        if (countdown.IsPersistent)
        {
            SaveNames();
            GlobalSave.SaveToDisk();
        }
        return remaining;
    }

    public void SetEndTime(string name, DateTime endTime)
    {
        var countdown = Get(name);
        countdown.EndTimeMs = ToUnixMs(endTime);
        if (countdown.IsRepeating) countdown.StartTimeMs = countdown.EndTimeMs - countdown.DurationMs;
        SaveIfPersistent(name, countdown);
    }

    public void SetStartTime(string name, DateTime startTime)
    {
        var countdown = Get(name);
        countdown.StartTimeMs = ToUnixMs(startTime);
        SaveIfPersistent(name, countdown);
    }

    /// <summary>UTC; the smallest date if it isn't known.</summary>
    public DateTime GetStartTime(string name) => ToDate(Get(name).StartTimeMs);

    /// <inheritdoc cref="GetStartTime"/>
    public DateTime GetEndTime(string name) => ToDate(Get(name).EndTimeMs);

    /// <summary>Takes the countdowns as they are stored; those that aren't persistent end.</summary>
    public void Reload()
    {
        m_activeCountdowns.Clear();
        string names = Config.Get(NamesKey, "");
        Log.Message("[CountdownService] Loading saved countdowns: " + names);
        foreach (string name in names.Split(NameEnd, StringSplitOptions.RemoveEmptyEntries))
        {
            if (Load(name) is { } countdown) m_activeCountdowns[name] = countdown;
        }

        MigrateLegacyCountdowns();
        SaveNames();
        DataLoaded = true;
    }

    /// <summary>How many whole periods have passed; 0 while it is paused.</summary>
    /// <param name="log">Log the steps of the calculation.</param>
    public int GetRepeatCount(string name, bool log = false)
    {
        var countdown = Get(name);
        if (!countdown.IsRepeating || countdown.IsPaused)
        {
            string state = countdown.IsPaused ? "paused" : "not repeating";
            if (log) Log.Error($"[CountdownService] CountdownService.GetRepeatCount: Countdown {name} is {state}");
            return 0;
        }

        long elapsed = Now - countdown.StartTimeMs;
        int count = (int)Math.Min(elapsed / countdown.DurationMs, int.MaxValue);
        if (log)
            Log.Message($"[CountdownService] CountdownService.GetRepeatCount: Countdown {name} elapsed: {elapsed}, "
                + $"repeats:{count}. Start: {countdown.StartTimeMs}. Dur: {countdown.DurationMs}, current: {Now}");
        return count;
    }

    /// <summary>Milliseconds to the end of the current period.</summary>
    public long GetRemainingTimeRepeating(string name)
    {
        var countdown = GetRepeating(name);
        return countdown.IsPaused
            ? countdown.EndTimeMs - countdown.PausedAtMs
            : countdown.DurationMs - (Now - countdown.StartTimeMs) % countdown.DurationMs;
    }

    /// <summary>Counts from 0 again. The current period goes on.</summary>
    public void ResetRepeatCount(string name)
    {
        var countdown = GetRepeating(name);
        if (countdown.IsPaused) return;
        int count = GetRepeatCount(name);
        Log.Message($"[CountdownService] Resetting repeat count for countdown {name}, repeat count: {count}");
        if (count <= 0) return;
        countdown.StartTimeMs += count * countdown.DurationMs;
        if (countdown.StartTimeMs >= countdown.EndTimeMs) countdown.EndTimeMs = countdown.StartTimeMs + countdown.DurationMs;
        SaveIfPersistent(name, countdown);
    }

    static long ToUnixMs(DateTime date) => new DateTimeOffset(date).ToUnixTimeMilliseconds();

    static DateTime ToDate(long unixMs) =>
        unixMs == 0 ? DateTime.MinValue : DateTimeOffset.FromUnixTimeMilliseconds(unixMs).UtcDateTime;

    void Start(string name, long durationMs, long periodMs, bool isPersistent)
    {
        StopCountdown(name);
        long now = Now;
        var countdown = new CountdownData
        {
            StartTimeMs = now,
            EndTimeMs = now + durationMs,
            DurationMs = periodMs,
            IsPersistent = isPersistent,
        };
        m_activeCountdowns[name] = countdown;
        if (!isPersistent) return;
        SaveNames();
        SaveIfPersistent(name, countdown);
    }

    bool TryGet(string name, [NotNullWhen(true)] out CountdownData? countdown) =>
        m_activeCountdowns.TryGetValue(name, out countdown);

    CountdownData Get(string name, [CallerMemberName] string operation = "") =>
        TryGet(name, out var countdown) ? countdown
        : throw new InvalidOperationException($"CountdownService.{operation}: No countdown found for {name}");

    static string KeyOf(string name) => KeyPrefix + name;

    CountdownData? Load(string name)
    {
        string json = Config.Get(KeyOf(name), "");
        if (json.Length == 0) return null;
        try
        {
            return JsonSerializer.Deserialize<CountdownData>(json);
        }
        catch (JsonException e)
        {
            Log.Error($"[CountdownService] Failed to deserialize countdown data for {name}: {e.Message}");
            return null;
        }
    }

    /// <summary>Reaches the disk at once: a killed program must not give a reward twice.</summary>
    void SaveIfPersistent(string name, CountdownData countdown)
    {
        if (!countdown.IsPersistent) return;
        Config.Set(KeyOf(name), JsonSerializer.Serialize(countdown), ConfigFlags.Synced);
        GlobalSave.SaveToDisk();
    }

    void SaveNames()
    {
        var names = StringBuilderPool.Get();
        foreach (var (name, countdown) in m_activeCountdowns)
        {
            if (countdown.IsPersistent) names.Append(name).Append(NameEnd);
        }
        Config.Set(NamesKey, StringBuilderPool.GetStringAndRelease(names), ConfigFlags.Synced);
    }

    /// <summary>The oldest saves have only a duration, measured by a clock of the same name.</summary>
    void MigrateLegacyCountdowns()
    {
        var keys = new List<string>();
        Config.GetKeys(keys);
        foreach (string key in keys)
        {
            if (!key.StartsWith(LegacyPrefix, StringComparison.Ordinal) || key.Length == LegacyPrefix.Length) continue;
            if (!long.TryParse(Config.Get(key, ""), NumberStyles.Integer, CultureInfo.InvariantCulture, out long duration))
                continue;
            Migrate(key[LegacyPrefix.Length..], duration);
            Config.Delete(key);
        }
    }

    void Migrate(string name, long duration)
    {
        long now = Now, start = now;
        if (ClockService.Instance.TryGetClock(name, out var clock))
        {
            start = Math.Min(clock!.StartTime, now);
            ClockService.Instance.StopClock(name);
        }

        long remaining = Math.Max(0, duration - (now - start));
        var countdown = new CountdownData
        {
            StartTimeMs = start,
            EndTimeMs = now + remaining,
            DurationMs = duration,
            IsPersistent = true,
        };
        m_activeCountdowns[name] = countdown;
        SaveIfPersistent(name, countdown);
        Log.Message($"[CountdownService] Migrating legacy countdown {name}, duration: {duration}ms, remaining time: "
            + $"{remaining}ms, start time: {start}ms");
    }

    CountdownData GetRepeating(string name, [CallerMemberName] string operation = "")
    {
        var countdown = Get(name, operation);
        return countdown.IsRepeating ? countdown
            : throw new InvalidOperationException($"CountdownService.{operation}: Countdown {name} is not repeating");
    }
}

/// <summary>One countdown, serialized as it is. All times are Unix milliseconds.</summary>
public sealed class CountdownData
{
    /// <summary>Periods of a repeating countdown are counted from here.</summary>
    public long StartTimeMs { get; set; }

    public long EndTimeMs { get; set; }

    /// <summary>The period of a repeating countdown, else 0.</summary>
    public long DurationMs { get; set; }

    public bool IsPersistent { get; set; }

    public bool IsPaused { get; set; }

    public long PausedAtMs { get; set; }

    [JsonIgnore] public bool IsRepeating => DurationMs > 0;

    internal void Pause(long now)
    {
        IsPaused = true;
        PausedAtMs = now;
    }

    internal void Resume(long now)
    {
        StartTimeMs += now - PausedAtMs;
        EndTimeMs += now - PausedAtMs;
        IsPaused = false;
        PausedAtMs = 0;
    }
}
