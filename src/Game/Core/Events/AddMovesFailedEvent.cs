namespace Core.Events;

/// <summary>The player ran out of moves and doesn't go on: the level is lost.</summary>
public readonly struct AddMovesFailedEvent : IEvent
{
    public bool IsConsumed => false;
}
