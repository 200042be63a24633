namespace Core.Events;

/// <summary>Asks the menu to turn to the home page.</summary>
public readonly struct HomeOpenRequestEvent : IEvent
{
    public bool IsConsumed => false;
}
