namespace Core.Events;

/// <summary>One of the menu's own flows has ended.</summary>
public readonly struct MainSequenceFinishedEvent : IEvent
{
    public bool IsConsumed => false;
}
