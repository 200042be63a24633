namespace Core.Events;

/// <summary>Ads are gone for good.</summary>
public readonly struct RemoveAdsPurchasedEvent : IEvent
{
    public bool IsConsumed => false;
}
