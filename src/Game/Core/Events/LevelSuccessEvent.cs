namespace Core.Events;

/// <summary>A level is won and its end has been celebrated.</summary>
public struct LevelSuccessEvent(int completedLevel) : IEvent
{
    public bool IsConsumed { get; set; }

    public readonly int CompletedLevel => completedLevel;
}
