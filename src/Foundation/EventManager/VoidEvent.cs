namespace Foundation;

/// <summary>The event type of signals without data.</summary>
public readonly struct VoidEvent : IEvent
{
    public bool IsConsumed => false;
}
