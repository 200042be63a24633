namespace Core.Events;

/// <summary>One of the menu's own flows begins.</summary>
public readonly struct MainSequenceStartedEvent : IEvent
{
    public bool IsConsumed => false;
}
