namespace Foundation;

/// <summary>The kind under which signals without data travel.</summary>
public readonly struct VoidEvent : IEvent
{
    public bool IsConsumed => false;
}
