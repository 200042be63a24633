namespace Foundation.Timing;

/// <summary>A callback for when a clock reaches a time.</summary>
/// <param name="Threshold">Milliseconds on the clock; if it repeats, each whole multiple of them.</param>
sealed record ClockCallback(int Token, string ClockName, long Threshold, bool Repeat, Action<Clock, long> Callback)
{
    public long CurrentThreshold { get; set; } = Threshold;
}
