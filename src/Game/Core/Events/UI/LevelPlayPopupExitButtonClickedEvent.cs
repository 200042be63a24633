namespace Core.Events.UI;

/// <summary>The player closes the popup that starts a level.</summary>
public readonly struct LevelPlayPopupExitButtonClickedEvent : IEvent
{
    public bool IsConsumed => false;
}
