using System.Text.Json.Serialization;

namespace Foundation.Timing;

/// <summary>One countdown, serialized as it is. All times are Unix milliseconds of the device's clock.</summary>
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

    internal void Pause(long now) => (IsPaused, PausedAtMs) = (true, now);

    internal void Resume(long now)
    {
        Move(now - PausedAtMs);
        (IsPaused, PausedAtMs) = (false, 0);
    }

    internal void Move(long byMs)
    {
        StartTimeMs += byMs;
        EndTimeMs += byMs;
        if (IsPaused) PausedAtMs += byMs;
    }
}
