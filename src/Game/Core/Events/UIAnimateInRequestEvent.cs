namespace Core.Events;

/// <summary>Elements of the menu come back in.</summary>
public struct UIAnimateInRequestEvent : IEvent
{
    public readonly bool IsConsumed => false;

    /// <summary>The requester: an element hidden by several returns when all of them have asked for it.</summary>
    public string? SourceId { get; set; }

    /// <summary>Return no matter who else has sent it away.</summary>
    public bool ClearAllSources { get; set; }

    public bool Instant { get; set; }

    public float Duration { get; set; }

    /// <summary>Whom it concerns; everybody if no edge is named.</summary>
    public UIEdge Edges { get; set; }
}
