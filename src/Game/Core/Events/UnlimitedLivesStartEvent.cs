namespace Core.Events;

/// <summary>Unlimited lives have started or were extended.</summary>
public struct UnlimitedLivesStartEvent(double durationSeconds) : IEvent
{
    public bool IsConsumed { get; set; }

    public bool ClearExistingCountdowns { get; set; }

    /// <summary>The time left from now.</summary>
    public readonly double DurationSeconds => durationSeconds;
}
