namespace Core.Events.UI;

/// <summary>The player starts the level.</summary>
public readonly struct LevelPlayPopupActionButtonClickedEvent : IEvent
{
    public bool IsConsumed => false;
}
