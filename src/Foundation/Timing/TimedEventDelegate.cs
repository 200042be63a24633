namespace Foundation.Timing;

/// <param name="now">Unix milliseconds.</param>
public delegate void TimedEventDelegate(ref ScheduledEventData data, long now);
