namespace Foundation.Timing;

/// <summary>An event of the <see cref="TimedScheduler"/>, as its callback gets it.</summary>
public struct ScheduledEventData(in ContextParams contextParameters, TimedEventDelegate callback, ScheduledEventHandle handle)
{
    public ContextParams ContextParameters = contextParameters;

    /// <summary>Unix milliseconds. A callback that moves it on is called again then.</summary>
    public long ExecutesAt;

    internal readonly TimedEventDelegate Callback = callback;

    public readonly ScheduledEventHandle Handle = handle;
}
