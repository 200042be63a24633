namespace Core.Events;

/// <summary>The menu is shown again after a level.</summary>
public readonly struct ReturnFromLevelEvent : IEvent
{
    public bool IsConsumed => false;
}
