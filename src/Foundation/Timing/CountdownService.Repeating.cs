using System.Runtime.CompilerServices;

namespace Foundation.Timing;

/// <summary>Countdowns that begin again at their end.</summary>
public sealed partial class CountdownService
{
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

    CountdownData GetRepeating(string name, [CallerMemberName] string operation = "")
    {
        var countdown = Get(name, operation);
        return countdown.IsRepeating ? countdown
            : throw new InvalidOperationException($"CountdownService.{operation}: Countdown {name} is not repeating");
    }
}
