using System.Globalization;

namespace Foundation.Timing;

/// <summary>Countdowns of the oldest saves: only a duration, measured by a clock of the same name.</summary>
public sealed partial class CountdownService
{
    const string LegacyPrefix = "Countdown_";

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
}
