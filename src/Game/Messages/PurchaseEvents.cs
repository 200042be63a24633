namespace Core.Events;

/// <summary>The player got lives from the lives offer and closed it.</summary>
public readonly struct LivesPurchasedEvent : IEvent
{
    public bool IsConsumed => false;
}

/// <summary>Unlimited lives have started or were extended.</summary>
public struct UnlimitedLivesStartEvent(double durationSeconds) : IEvent
{
    public bool IsConsumed { get; set; }

    public bool ClearExistingCountdowns { get; set; }

    /// <summary>The time left from now.</summary>
    public readonly double DurationSeconds => durationSeconds;
}

/// <summary>Ads are gone for good.</summary>
public readonly struct RemoveAdsPurchasedEvent : IEvent
{
    public bool IsConsumed => false;
}
