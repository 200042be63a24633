namespace Core.Events;

/// <summary>The player has left the offer of lives with what they came for.</summary>
public readonly struct LivesPurchasedEvent : IEvent
{
    public bool IsConsumed => false;
}
