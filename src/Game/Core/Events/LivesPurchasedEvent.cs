namespace Core.Events;

/// <summary>The player got lives from the lives offer and closed it.</summary>
public readonly struct LivesPurchasedEvent : IEvent
{
    public bool IsConsumed => false;
}
