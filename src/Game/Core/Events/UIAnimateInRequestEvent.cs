namespace Core.Events;

/// <summary>Elements of the menu come back in.</summary>
public struct UIAnimateInRequestEvent : IEvent
{
    public readonly bool IsConsumed => false;

    /// <summary>The requester: an element that several have hidden returns only when all of them have released it.</summary>
    public string? SourceId { get; set; }

    /// <summary>Animates in regardless of other requesters.</summary>
    public bool ClearAllSources { get; set; }

    public bool Instant { get; set; }

    public float Duration { get; set; }

    /// <summary>The edges whose elements are affected; all if none is given.</summary>
    public UIEdge Edges { get; set; }
}
