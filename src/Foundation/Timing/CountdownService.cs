using System.Diagnostics.CodeAnalysis;
using System.Runtime.CompilerServices;

namespace Foundation.Timing;

/// <summary>
/// Named countdowns that use wall-clock time, so they continue while the game is closed: new lives, unlimited boosters. One-shot
/// countdowns end once; repeating ones count the periods that have passed since their start.
/// </summary>
public sealed partial class CountdownService : Service<CountdownService>
{
    readonly Dictionary<string, CountdownData> m_activeCountdowns = new(32);

    static long Now => TimeUtility.UnixMilliseconds;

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

    bool TryGet(string name, [NotNullWhen(true)] out CountdownData? countdown)
    {
        if (m_saveVersion != GameClock.SaveVersion) FollowClock();
        return m_activeCountdowns.TryGetValue(name, out countdown);
    }

    CountdownData Get(string name, [CallerMemberName] string operation = "") =>
        TryGet(name, out var countdown) ? countdown
        : throw new InvalidOperationException($"CountdownService.{operation}: No countdown found for {name}");
}
