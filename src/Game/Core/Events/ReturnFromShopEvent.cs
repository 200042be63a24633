namespace Core.Events;

/// <summary>The shop has closed over the main menu.</summary>
public readonly struct ReturnFromShopEvent : IEvent
{
    public bool IsConsumed => false;
}
