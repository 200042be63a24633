namespace Core.Events;

/// <summary>A level has been loaded and begins.</summary>
public readonly struct LevelStartedEvent : IEvent
{
    public bool IsConsumed => false;
}
