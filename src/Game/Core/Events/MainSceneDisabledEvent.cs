namespace Core.Events;

/// <summary>The main menu, which was shown, is hidden.</summary>
public readonly struct MainSceneDisabledEvent : IEvent
{
    public bool IsConsumed => false;
}
