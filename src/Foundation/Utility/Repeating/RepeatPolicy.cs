namespace Foundation;

/// <summary>How many times a piece of work runs, and the interval between runs.</summary>
public sealed class RepeatPolicy(TimeSpan interval, int maxRuns = RepeatPolicy.InfiniteRuns)
{
    public const int InfiniteRuns = -1;

    public TimeSpan Interval { get; } = interval;

    public int MaxRuns { get; } = maxRuns;

    public int CurrentRunIndex { get; set; }

    /// <summary>Asked once after each run.</summary>
    public bool ShouldRepeat()
    {
        CurrentRunIndex++;
        return MaxRuns < 0 || CurrentRunIndex < MaxRuns;
    }
}
