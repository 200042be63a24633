namespace Core.Events;

/// <summary>A time without lost lives begins or grows.</summary>
public struct UnlimitedLivesStartEvent(double durationSeconds) : IEvent
{
    public bool IsConsumed { get; set; }

    public bool ClearExistingCountdowns { get; set; }

    /// <summary>From now to its end.</summary>
    public readonly double DurationSeconds => durationSeconds;
}
