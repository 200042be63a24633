namespace Foundation.Timing;

/// <summary>An object that the <see cref="TimedScheduler"/> calls back.</summary>
public interface ITimedEventReceiver
{
    /// <param name="now">Unix milliseconds.</param>
    void OnTimedEventReceived(ref ScheduledEventData data, long now);
}
