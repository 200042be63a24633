namespace Core.Events;

/// <summary>Asks the menu to turn to the shop page.</summary>
public readonly struct ShopOpenRequestEvent : IEvent
{
    public bool IsConsumed => false;
}
