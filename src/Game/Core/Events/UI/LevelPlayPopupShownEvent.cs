namespace Core.Events.UI;

/// <summary>The popup that starts a level is open.</summary>
public readonly struct LevelPlayPopupShownEvent : IEvent
{
    public bool IsConsumed => false;
}
