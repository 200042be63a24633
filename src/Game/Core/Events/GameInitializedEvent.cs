namespace Core.Events;

/// <summary>The main menu is there and its cover has faded.</summary>
public readonly struct GameInitializedEvent : IEvent
{
    public bool IsConsumed => false;
}
